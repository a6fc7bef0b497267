#include "features/auth/data/auth_repository.h"

#include "core/log/debug_print.h"
#include "core/platform/platform_error.h"

namespace {

const QString tokenKey = "authToken", refreshTokenKey = "refreshToken", loginKey = "loginTimestamp";
const QString idKey = "userId", emailKey = "userEmail", nameKey = "userDisplayName", rolesKey = "userRoles";
const QString readOnlyKey = "isReadOnly", toursKey = "assignedTourIds", mainAccountsKey = "mainAccounts";

struct StoredRight {
    QString key;
    bool GuestRights<bool>::*right;
};
const std::array rights{StoredRight{"allowFinancials", &AppUser::allowFinancials},
                        StoredRight{"allowContracts", &AppUser::allowContracts},
                        StoredRight{"allowPromote", &AppUser::allowPromote},
                        StoredRight{"allowPlan", &AppUser::allowPlan},
                        StoredRight{"allowVenueManagement", &AppUser::allowVenueManagement},
                        StoredRight{"allowMediaManagement", &AppUser::allowMediaManagement},
                        StoredRight{"allowEmailTemplates", &AppUser::allowEmailTemplates},
                        StoredRight{"allowTourItinerary", &AppUser::allowTourItinerary}};

// Tokens, and what the settings keep in the preferences under the same keys.
const QStringList secretKeys{tokenKey,
                             refreshTokenKey,
                             mainAccountsKey,
                             "allowPromote",
                             "allowPlan",
                             "allowVenueManagement",
                             "allowMediaManagement",
                             "allowEmailTemplates",
                             "allowTourItinerary"};
// These lie in the preferences too.
const QStringList plainKeys{idKey,    emailKey,    nameKey,           rolesKey,        toursKey,
                            loginKey, readOnlyKey, "allowFinancials", "allowContracts"};

// Set while the key store still holds a session that was signed out. It is not used until it could be emptied.
const QString leftoverMark = "sessionLeftInKeyStore";
const QString lastUserKey = "lastUserId";

QString flag(bool value) { return value ? "true" : "false"; }

void logFailure(const QString &store, const QString &key, const std::exception &failure) {
    debugPrint("[AuthRepository] The " + store + " failed at " + key + ": " + QString::fromUtf8(failure.what()));
}

} // namespace

std::shared_ptr<AuthRepository> makeAuthRepository(Ref &ref) {
    return std::make_shared<AuthRepository>(ref.read(preferencesProvider), ref.read(secretStoreProvider),
                                            ref.read(clockProvider));
}

AuthRepository::AuthRepository(std::shared_ptr<KeyValueStore> preferences, std::shared_ptr<SecretStore> secrets,
                               std::shared_ptr<Clock> clock)
    : preferences(std::move(preferences)), secrets(std::move(secrets)), clock(std::move(clock)) {}

Task<std::optional<AppUser>> AuthRepository::getUser() {
    return operations.run({}, [this] { return readUser(); });
}

Task<> AuthRepository::saveUser(AppUser user) {
    return operations.run({}, [this, user = std::move(user)] {
        isDeclined = false;
        return writeUser(user);
    });
}

Task<> AuthRepository::updateUser(AppUser user) {
    return operations.run({}, [this, user = std::move(user)] { return replaceUser(user); });
}

Task<> AuthRepository::deleteUser() {
    return operations.run({}, [this] { return removeSession(); });
}

Task<std::optional<DateTime>> AuthRepository::getLoginTimestamp() {
    return operations.run({}, [this] { return readLoginTimestamp(); });
}

Task<> AuthRepository::saveToken(const QString &token) {
    return operations.run({}, [this, token] { return replaceToken(tokenKey, token); });
}

Task<> AuthRepository::saveRefreshToken(const QString &token) {
    return operations.run({}, [this, token] { return replaceToken(refreshTokenKey, token); });
}

Task<QString> AuthRepository::getRefreshToken() {
    const auto token = co_await operations.run({}, [this] { return read(refreshTokenKey); });
    co_return token.value_or(QString());
}

bool AuthRepository::isSessionLocked() const { return stayedLocked && preferences->value(idKey).isText(); }

Task<bool> AuthRepository::canKeepSession() {
    if (!mayUseKeyStore()) co_await operations.run({}, [this] { return removeSecrets(); });
    co_return unkept.isEmpty() && mayUseKeyStore() && co_await secrets->isAvailable();
}

QString AuthRepository::lastUserId() const { return preferences->value(lastUserKey).toString(); }

Task<> AuthRepository::setLastUserId(const QString &id) { return preferences->set(lastUserKey, id); }

Task<std::optional<AppUser>> AuthRepository::readUser() {
    const auto token = co_await read(tokenKey), id = co_await read(idKey);
    const auto email = co_await read(emailKey), name = co_await read(nameKey);
    if (!token || !id || !email || !name) co_return {};

    AppUser user;
    user.token = *token;
    user.id = *id;
    user.email = *email;
    user.displayName = *name;
    user.roles = (co_await read(rolesKey)).value_or(QString()).split(',', Qt::SkipEmptyParts);
    for (const auto &[key, right] : rights) user.*right = co_await read(key) != flag(false);
    user.isReadOnly = co_await read(readOnlyKey) == flag(true);
    user.assignedTours = (co_await read(toursKey)).value_or(QString()).split(',', Qt::SkipEmptyParts);
    const auto accounts = Json::parse((co_await read(mainAccountsKey)).value_or(QString()));
    for (const Json &account : accounts.value_or(Json()).list()) user.mainAccounts << MainAccount::fromMap(account);
    co_return user;
}

Task<> AuthRepository::writeUser(AppUser user) {
    if (!mayUseKeyStore()) co_await removeSecrets();
    if (const Text before = co_await read(idKey); before && *before != user.id) co_await removeSession();
    const bool isNew = !co_await readUser(); // what is left of one that couldn't be restored is no beginning

    co_await write(tokenKey, user.token);
    isDeclined = unkept.contains(tokenKey);
    co_await write(idKey, user.id);
    co_await write(emailKey, user.email);
    co_await write(nameKey, user.displayName);
    co_await write(rolesKey, user.roles.join(','));
    for (const auto &[key, right] : rights) co_await write(key, flag(user.*right));
    co_await write(readOnlyKey, flag(user.isReadOnly));
    co_await write(toursKey, user.assignedTours.join(','));
    Json::List accounts;
    for (const MainAccount &account : user.mainAccounts) accounts << account.toMap();
    co_await write(mainAccountsKey, QString::fromUtf8(Json(accounts).toUtf8()));
    if (isNew || !co_await readLoginTimestamp()) co_await write(loginKey, clock->now().toIso());
    co_await writtenOrLogged();
}

Task<> AuthRepository::replaceUser(AppUser user) {
    if (co_await read(idKey) == user.id) co_await writeUser(user);
}

Task<> AuthRepository::replaceToken(QString key, QString token) {
    if (!co_await read(idKey)) co_return;
    co_await write(key, token);
    co_await writtenOrLogged();
}

Task<std::optional<DateTime>> AuthRepository::readLoginTimestamp() {
    const Text stored = co_await read(loginKey);
    co_return stored ? DateTime::parse(*stored) : std::nullopt;
}

Task<> AuthRepository::removeSession() {
    unkept.clear();
    for (const auto &key : secretKeys + plainKeys)
        if (preferences->value(key).isText()) (void)preferences->remove(key);
    co_await writtenOrLogged();
    co_await removeSecrets();
}

Task<> AuthRepository::removeSecrets() {
    bool removed = true;
    for (const auto &key : secretKeys + plainKeys) {
        try {
            co_await secrets->remove(key);
        } catch (const std::exception &failure) {
            logFailure("key store", key, failure);
            removed = false;
            break; // a user who doesn't open it is asked once
        }
    }
    if (removed)
        (void)preferences->remove(leftoverMark);
    else if (mayUseKeyStore())
        co_await preferences->set(leftoverMark, true);
}

bool AuthRepository::mayUseKeyStore() const { return !preferences->contains(leftoverMark); }

Task<AuthRepository::Text> AuthRepository::read(QString key) {
    const Json plain = preferences->value(key);
    if (plain.isText() && key != tokenKey && key != refreshTokenKey) co_return plain.toString();
    const Text secret = co_await readSecret(key);
    if (!plain.isText()) co_return secret;

    // Older versions left tokens in clear text.
    if (secret || co_await writeSecret(key, plain.toString())) (void)preferences->remove(key);
    co_return secret.value_or(plain.toString());
}

Task<AuthRepository::Text> AuthRepository::readSecret(QString key) {
    if (unkept.contains(key)) co_return unkept[key];
    if (!mayUseKeyStore()) co_return {};
    try {
        co_return co_await secrets->read(key);
    } catch (const std::exception &failure) {
        logFailure("key store", key, failure);
        if (dynamic_cast<const StayedLocked *>(&failure)) stayedLocked = isDeclined = true;
        co_return {};
    }
}

Task<> AuthRepository::write(QString key, QString text) {
    if (plainKeys.contains(key))
        (void)preferences->set(key, text);
    else if (preferences->value(key).isText())
        (void)preferences->remove(key); // of an older version, and no longer true
    if (co_await writeSecret(key, text))
        unkept.remove(key);
    else
        unkept[key] = text;
}

Task<bool> AuthRepository::writeSecret(QString key, QString text) {
    if (!mayUseKeyStore() || isDeclined) co_return false;
    try {
        co_await secrets->write(key, text);
        co_return true;
    } catch (const std::exception &failure) {
        logFailure("key store", key, failure);
        co_return false;
    }
}

Task<> AuthRepository::writtenOrLogged() {
    try {
        co_await preferences->written();
    } catch (const std::exception &failure) {
        debugPrint("[AuthRepository] The preferences can't be written: " + QString::fromUtf8(failure.what()));
    }
}
