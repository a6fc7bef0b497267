#pragma once
// The one signed-in session of this installation, kept across restarts. The tokens and what a guest may do lie in the
// key store alone. Without a key store the session lasts until the application closes.
#include "core/async/clock.h"
#include "core/async/serial_queue.h"
#include "core/platform/preferences.h"
#include "core/platform/secret_store.h"
#include "shared/domain/app_user.h"

#include <QHash>

class AuthRepository : public QObject {
public:
    AuthRepository(std::shared_ptr<KeyValueStore> preferences, std::shared_ptr<SecretStore> secrets,
                   std::shared_ptr<Clock> clock);

    // Without rights to create and main user: those come with the next synchronisation.
    Task<std::optional<AppUser>> getUser();
    Task<> saveUser(AppUser user); // the same user's session keeps the time at which it began
    Task<> deleteUser();           // fails when the session would still be there after a restart
    Task<std::optional<DateTime>> getLoginTimestamp();

    // News of the stored session. What comes when it has ended meanwhile is dropped.
    Task<> updateUser(AppUser user);
    Task<> saveToken(const QString &token);
    Task<QString> getRefreshToken(); // empty when there is none
    Task<> saveRefreshToken(const QString &token);

    bool isSessionLocked() const;               // it is in the key store, which its user didn't unlock
    Task<bool> canKeepSession();                // whether it will be there after a restart
    Task<> idle() { return operations.idle(); } // until all that has begun is stored

    // Whose settings and mailbox are on this machine, also after a sign-out.
    QString lastUserId() const;
    Task<> setLastUserId(const QString &id);

private:
    using Text = std::optional<QString>;
    Task<Text> read(QString key);
    Task<Text> readSecret(QString key);
    Task<> write(QString key, QString text);
    Task<bool> writeSecret(QString key, QString text);
    Task<> writtenOrLogged();

    Task<std::optional<AppUser>> readUser();
    Task<> writeUser(AppUser user);
    Task<> replaceUser(AppUser user);
    Task<> replaceToken(QString key, QString token);
    Task<std::optional<DateTime>> readLoginTimestamp();
    Task<> removeSession();
    Task<> removeSecrets();
    bool mayUseKeyStore() const;

    const std::shared_ptr<KeyValueStore> preferences;
    const std::shared_ptr<SecretStore> secrets;
    const std::shared_ptr<Clock> clock;
    QHash<QString, QString> unkept; // what the key store did not take
    bool isDeclined = false;        // by a user whom the desktop asks at each write; he is asked again at a sign-in
    bool stayedLocked = false;      // the key store, at some entry
    SerialQueue operations;         // half a session is none
};

std::shared_ptr<AuthRepository> makeAuthRepository(Ref &ref);
inline constexpr Service<AuthRepository> authRepositoryProvider{&makeAuthRepository};
