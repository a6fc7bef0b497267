#include "features/settings/data/settings_repository.h"

#include "features/artists/domain/artist.h"

namespace {

const QString artistsKey = AppSettings::keyOf(&AppSettings::artists),
              templatesKey = AppSettings::keyOf(&AppSettings::advanceTemplates),
              onboardingKey = AppSettings::keyOf(&AppSettings::onboardingCompleted),
              fuelPriceKey = AppSettings::keyOf(&AppSettings::fuelPrice);
const QString shownFuelUnitKey = "fuelPrice_shownUnit", gallon = "gallon";

void log(const QString &message) { debugPrint("[SettingsRepository] " + message); }

QStringList makeKeys() {
    QStringList keys;
    for (const auto &member : AppSettings().toMap()) keys.append(member.key);
    return keys;
}
const QStringList &allKeys() {
    static const QStringList keys = makeKeys();
    return keys;
}

Json jsonText(const Json &value) { return QString::fromUtf8(value.toUtf8()); }

QString artistsOf(const QString &accountId) { return accountId.isEmpty() ? artistsKey : artistsKey + '_' + accountId; }

// No name of a setting begins like this: a sign-out leaves them.
QString changesKey(const QString &userId, const QString &accountId) {
    return "unsentSettings_" + (accountId == userId ? userId : userId + '_' + accountId);
}

bool isSetting(const QString &key) {
    if (key == onboardingKey) return false;
    return std::ranges::any_of(allKeys(), [&key](const QString &name) {
        return name != onboardingKey && (key == name || key.startsWith(name + '_'));
    });
}

} // namespace

std::shared_ptr<SettingsRepository> makeSettingsRepository(Ref &ref) {
    return std::make_shared<SettingsRepository>(ref.read(preferencesProvider));
}

AppSettings SettingsRepository::getSettings(const QString &accountId) {
    log("getSettings called");
    const QString artists = artistsOf(accountId);
    if (!preferences->contains(artists) && preferences->value(artistsKey).isText()) { // from before accounts had theirs
        (void)preferences->set(artists, preferences->value(artistsKey));
        (void)preferences->remove(artistsKey);
    }
    JsonObject map;
    for (const QString &key : allKeys()) map.set(key, preferences->value(key));
    map.set(artistsKey, readList(artists));
    map.set(templatesKey, readList(templatesKey));
    AppSettings settings = AppSettings::fromMap(map);
    settings.showsFuelPerGallon = showsFuelPerGallon();
    return settings;
}

Task<> SettingsRepository::saveAllSettings(const AppSettings &settings, const QString &accountId) {
    return save(settings, allKeys(), accountId);
}

Task<> SettingsRepository::save(const AppSettings &settings, const QStringList &keys, const QString &accountId) {
    const JsonObject values = settings.toMap();
    for (const QString &key : keys) write(key == artistsKey ? artistsOf(accountId) : key, values[key]);
    if (keys.contains(fuelPriceKey)) write(shownFuelUnitKey, settings.showsFuelPerGallon ? Json(gallon) : Json());
    return preferences->written();
}

Records<Artist> SettingsRepository::getArtists(const QString &accountId) const {
    return Records<Artist>::read(readList(artistsOf(accountId)), "artists");
}

Task<> SettingsRepository::saveArtists(const Records<Artist> &artists, const QString &accountId) {
    write(artistsOf(accountId), artists.write());
    return preferences->written();
}

bool SettingsRepository::isOnboardingCompleted() const {
    return AppSettings::fromMap(JsonObject{{onboardingKey, preferences->value(onboardingKey)}}).onboardingCompleted;
}

bool SettingsRepository::showsFuelPerGallon() const { return preferences->value(shownFuelUnitKey) == Json(gallon); }

SettingsChanges SettingsRepository::getChanges(const QString &userId, const QString &accountId) const {
    const auto stored = Json::parse(preferences->value(changesKey(userId, accountId)).toString());
    return SettingsChanges(stored.value_or(Json()).map());
}

Task<> SettingsRepository::saveChanges(const SettingsChanges &changes, const QString &userId,
                                       const QString &accountId) {
    const QString key = changesKey(userId, accountId);
    if (changes.isEmpty()) return preferences->remove(key);
    return preferences->set(key, jsonText(changes.stored()));
}

Task<> SettingsRepository::clearAll() {
    for (const QString &key : preferences->keys())
        if (isSetting(key)) (void)preferences->remove(key);
    return preferences->written();
}

Task<> SettingsRepository::forgetLastUser() {
    (void)preferences->remove(onboardingKey);
    return clearAll();
}

void SettingsRepository::write(const QString &key, const Json &value) {
    if (value.isNull())
        (void)preferences->remove(key);
    else
        (void)preferences->set(key, value.isList() ? jsonText(value) : value);
}

Json::List SettingsRepository::readList(const QString &key) const {
    const QString text = preferences->value(key).toString();
    if (text.isEmpty()) return {};
    QString error = "it is no list";
    const auto stored = Json::parse(text, &error);
    if (stored && stored->isList()) return stored->list();
    log("Error parsing " + key + ": " + error);
    return {};
}
