#include "features/auth/application/auth_service.h"

#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/platform/installation.h"
#include "core/platform/web_view_loader.h"
#include "core/services/hidden_failure.h"
#include "core/values/fields.h"

#include <QRegularExpression>

namespace {

constexpr std::chrono::seconds longestSilence(30);

struct UnusableAnswer : std::runtime_error {
    using std::runtime_error::runtime_error;
};

void log(const QString &message) { debugPrint("[Auth] " + message); }

QString plainText(QString html) {
    static const QRegularExpression tag("<[^>]*>");
    return html.replace(tag, " ").simplified();
}

QString reasonOf(const Json &rejection) {
    const QString code = rejection[u"code"].toString();
    if (code == "[jwt_auth] invalid_password") return "The password you entered is incorrect. Please try again.";
    if (code == "[jwt_auth] invalid_username" || code == "[jwt_auth] invalid_email")
        return "The username or email you entered does not exist.";
    return plainText(rejection[u"message"].toString("Invalid credentials or unknown error."));
}

// What the token says of its user. Whether it is genuine is the web service's business.
Json decodeJwt(const QString &token) {
    const QStringList parts = token.split('.');
    const auto options = QByteArray::Base64UrlEncoding | QByteArray::AbortOnBase64DecodingErrors;
    if (parts.size() == 3)
        if (const auto payload = QByteArray::fromBase64Encoding(parts[1].toLatin1(), options))
            if (const auto said = Json::parse(QByteArrayView(*payload)); said && said->isMap()) return *said;
    throw UnusableAnswer("Invalid token");
}

QString userIdIn(const Json &payload, const JsonObject &reply) {
    for (const Json &id : {payload[u"data"][u"user"][u"id"], payload[u"sub"], reply[u"id"]})
        if (!id.isNull()) return id.text();
    return {};
}

QStringList rolesIn(const Json &payload, const JsonObject &reply) {
    const Json &role = reply[u"user_role"];
    QStringList roles =
        role.isText() ? QStringList(role.toString()) : as::anyListOf<as::text>(role.isList() ? role : reply[u"roles"]);
    if (roles.isEmpty()) roles = as::anyListOf<as::text>(payload[u"roles"]);
    if (roles.isEmpty() && payload[u"role"].isText()) roles << payload[u"role"].toString();
    return roles;
}

void mergeKeepingIdentity(JsonObject &fields, const Json &data) {
    const auto first = [&fields](QStringView key, QStringView otherwise) {
        return fields[key].isNull() ? fields[otherwise] : fields[key];
    };
    const JsonObject identity{{"id", fields[u"id"]},
                              {"user_email", first(u"user_email", u"email")},
                              {"user_display_name", first(u"user_display_name", u"name")}};
    AppUser::mergeGuestData(fields, data);
    for (const auto &[key, value] : identity)
        if (!value.isNull()) fields.set(key, value);
}

} // namespace

std::shared_ptr<AuthService> makeAuthService(Ref &ref) {
    return std::make_shared<AuthService>(AuthService::Needs{.site = ref.read(installationProvider).site,
                                                            .http = ref.read(httpClientProvider),
                                                            .repository = ref.watch(authRepositoryProvider),
                                                            .clock = ref.read(clockProvider),
                                                            .deleteWebCookies = &deleteWebCookies});
}

HttpRequest AuthService::tokenRequest(const QString &userName, const QString &password) const {
    const JsonObject credentials{{"username", userName}, {"password", password}};
    return {.method = "POST",
            .url = webAddress(needs.site, "/wp-json/jwt-auth/v1/token"),
            .headers = {{"Content-Type", "application/json"}},
            .body = Json(credentials).toUtf8(),
            .silence = longestSilence,
            .accepts = [](int) { return true; }};
}

Task<SignInAnswer> AuthService::login(QString userName, QString password) {
    try {
        const auto answer = co_await needs.http->send(tokenRequest(userName, password));
        if (!answer.json.isMap()) throw UnusableAnswer("The answer is no JSON object");
        if (answer.status == 200 && !answer.json[u"token"].isNull())
            co_return co_await processAuthData(answer.json.map());
        co_return {.message = reasonOf(answer.json)};
    } catch (const std::exception &failure) {
        log("Sign-in failed: " + QString::fromUtf8(failure.what()));
        co_return {.message = "A network error occurred. Please check your connection."};
    }
}

Task<bool> AuthService::canSignIn() {
    HttpRequest request = tokenRequest({}, {}); // without a name it counts as no failed try
    request.longest = std::chrono::seconds(5);  // the start of the program may wait for it
    try {
        const auto answer = co_await needs.http->send(std::move(request));
        co_return answer.json[u"code"].text().contains(u"jwt_auth");
    } catch (const std::exception &) {
        co_return false;
    }
}

Task<SignInAnswer> AuthService::processAuthData(JsonObject reply) {
    const QString token = reply[u"token"].toString();
    const Json payload = decodeJwt(token);
    log("Decoded Token: " + payload.text());
    const QString userId = userIdIn(payload, reply);
    if (userId.isEmpty()) co_return {.message = "Could not find User ID in token."};

    JsonObject fields = reply;
    QStringList roles = rolesIn(payload, reply);
    try {
        log("Fetching extra user data from WP API...");
        const auto profile = co_await get("/wp-json/wp/v2/users/me?context=edit", token);
        if (profile.status == 200) {
            AppUser::merge(fields, profile.json);
            AppUser::merge(fields, profile.json[u"meta"]);
            if (profile.json[u"roles"].isList()) roles = as::anyListOf<as::text>(profile.json[u"roles"]);
        }
        if (roles.contains("velquarin_guest")) {
            log("Guest detected, fetching guest permissions from user-data...");
            const QString now = QString::number(needs.clock->instant().milliseconds());
            const auto data =
                co_await get("/wp-json/velquarin/v1/user-data" + query({{"summary", "true"}, {"_t", now}}), token);
            if (data.status == 200) {
                mergeKeepingIdentity(fields, data.json);
                log("Successfully merged guest permissions from user-data!");
            } else {
                log("Failed to fetch guest permissions from user-data. Status: " + QString::number(data.status));
            }
            const Json guest = co_await guestProfile(userId, token);
            AppUser::merge(fields, guest);
            AppUser::merge(fields, guest[u"data"]);
        }
    } catch (const std::exception &failure) { // the user is who was signed in, with what is known
        log("Failed to fetch extra user data: " + QString::fromUtf8(failure.what()));
    }
    fields.set("user_role", roles);
    fields.set("id", userId);

    const AppUser user = AppUser::fromMap(fields, token);
    try {
        co_await needs.repository->saveUser(user);
        if (const Json &refreshToken = reply[u"refresh_token"]; refreshToken.isText()) {
            co_await needs.repository->saveRefreshToken(refreshToken.toString());
            log("Refresh token saved.");
        }
    } catch (const std::exception &failure) {
        log("The sign-in can't be stored: " + QString::fromUtf8(failure.what()));
        co_return {.message =
                       "Your sign-in could not be stored. See that this computer's disk has room and try again."};
    }
    co_return {.user = user};
}

Task<Json> AuthService::guestProfile(QString userId, QString token) {
    try {
        const auto answer = co_await get("/wp-json/velquarin/v1/guests/" + segment(userId), token);
        if (answer.status == 200) co_return answer.json;
    } catch (const std::exception &failure) {
        log("Failed to fetch specific guest profile: " + QString::fromUtf8(failure.what()));
    }
    co_return {};
}

Task<HttpAnswer> AuthService::get(const QByteArray &path, const QString &token) {
    return needs.http->send({.url = webAddress(needs.site, path),
                             .headers = {{"Authorization", "Bearer " + token.toUtf8()}},
                             .silence = longestSilence,
                             .accepts = [](int) { return true; }});
}

Task<> AuthService::logout() {
    needs.deleteWebCookies();
    return needs.repository->deleteUser();
}

Task<bool> AuthService::deleteAccount(QString token) {
    const auto answer = co_await needs.http->send({.method = "DELETE",
                                                   .url = webAddress(needs.site, "/wp-json/my-app/v1/user/delete/me"),
                                                   .headers = {{"Authorization", "Bearer " + token.toUtf8()}},
                                                   .silence = longestSilence,
                                                   .accepts = [](int) { return true; }});
    co_return answer.status == 200 && hiddenFailureIn(answer).isEmpty();
}
