#pragma once
// The settings of this machine's user, and what the web service has not taken of them yet. Everything is read and
// changed at once; the tasks are ready when it is safe on disk.
#include "core/platform/preferences.h"
#include "features/settings/domain/app_settings.h"
#include "features/settings/domain/settings_changes.h"

class SettingsRepository {
public:
    explicit SettingsRepository(std::shared_ptr<KeyValueStore> preferences) : preferences(std::move(preferences)) {}

    AppSettings getSettings(const QString &accountId); // throws ReadError
    Task<> saveAllSettings(const AppSettings &settings, const QString &accountId);
    Task<> save(const AppSettings &settings, const QStringList &keys, const QString &accountId); // these alone

    // Each account has artists of its own.
    Records<Artist> getArtists(const QString &accountId) const;
    Task<> saveArtists(const Records<Artist> &artists, const QString &accountId);

    bool isOnboardingCompleted() const; // by the last user of this machine
    bool showsFuelPerGallon() const;

    // Of a user in the settings of an account. They stay when the user signs out.
    SettingsChanges getChanges(const QString &userId, const QString &accountId) const;
    Task<> saveChanges(const SettingsChanges &changes, const QString &userId, const QString &accountId);

    Task<> written() { return preferences->written(); }
    Task<> clearAll();       // at sign-out; nobody is led through the onboarding twice
    Task<> forgetLastUser(); // somebody else signs in

private:
    void write(const QString &key, const Json &value);
    Json::List readList(const QString &key) const; // lists are kept as JSON text

    const std::shared_ptr<KeyValueStore> preferences;
};

std::shared_ptr<SettingsRepository> makeSettingsRepository(Ref &ref);
inline constexpr Service<SettingsRepository> settingsRepositoryProvider{&makeSettingsRepository};
