#include "core/services/settings_api.h"

#include "core/errors/api_exception.h"
#include "features/artists/domain/artist.h"
#include "features/settings/domain/app_settings.h"

#include <QRegularExpression>

namespace {

JsonObject userDataIn(const Json &answer) {
    if (!answer.isMap()) throw ApiException("The web service gave no user data");
    return answer.map();
}

bool isMereConfirmation(const JsonObject &answer) { // {"success": true, "data": null}
    return answer.contains(u"success") && std::ranges::none_of(AppSettings().toMap(), [&answer](const auto &setting) {
               return answer.contains(setting.key);
           });
}

// Without settings an account may answer with an empty list, with "" or with nothing. Anything else is no answer of the
// web service: taken for one, it would let the local defaults replace the account's settings.
JsonObject settingsIn(const Json &answer) {
    const bool isEmpty = answer.isNull() || answer == Json(Json::List()) || answer == Json("");
    if ((!isEmpty && !answer.isMap()) || isMereConfirmation(answer.map()))
        throw ApiException("The web service gave no settings");
    return answer.map();
}

// An old database knows no letter of four bytes. For one emoji, or one rare letter of a name, it refuses all that comes
// with it, and the web service tells of a success. Then all of it goes once more, with such letters as a page has them.
bool hasEmojis(const Json &json) {
    return std::ranges::any_of(json.toUtf8(), [](char byte) { return uchar(byte) >= 0xf0; });
}

Json withEmojisEscaped(const Json &json) {
    QString text;
    for (const char32_t letter : QString::fromUtf8(json.toUtf8()).toUcs4())
        text += letter > 0xffff ? "&#x" + QString::number(letter, 16) + ';' : QString(QChar(letter));
    return Json::parse(text).value_or(json);
}

JsonObject withEmojis(const JsonObject &settings) {
    static const QRegularExpression escaped("&#x((?:10|[1-9a-f])[0-9a-f]{4});");
    QString text = QString::fromUtf8(Json(settings).toUtf8());
    auto found = escaped.match(text);
    if (!found.hasMatch()) return settings;
    for (; found.hasMatch(); found = escaped.match(text, found.capturedStart())) {
        const char32_t letter = found.captured(1).toUInt(nullptr, 16);
        text.replace(found.capturedStart(), found.capturedLength(), QString::fromUcs4(&letter, 1));
    }
    return Json::parse(text).value_or(settings).map();
}

} // namespace

Task<JsonObject> SettingsApi::fetchAllUserData() {
    const QByteArray path = "user-data" + query({{"summary", "true"}, api->cacheBreaker()});
    return api->ask("fetchAllUserData error", withoutWaiting(api->restRequest("GET", path)), &userDataIn);
}

Task<JsonObject> SettingsApi::fetchUserSettings(QString accountId) {
    co_return withEmojis(co_await storedSettings(accountId));
}

Task<JsonObject> SettingsApi::storedSettings(QString accountId) {
    const QByteArray path = "user-settings" + query({api->cacheBreaker(), {"account_id", filled(accountId)}});
    return api->ask("fetchUserSettings error", withoutWaiting(api->restRequest("GET", path)), &settingsIn);
}

Task<> SettingsApi::updateUserSettings(JsonObject settings) {
    return store("updateUserSettings error", "user-settings", settings, {});
}

Task<> SettingsApi::updateArtistsList(QList<Artist> artists, QString accountId) {
    Json::List body;
    for (const auto &artist : artists) body << artist.toMap();
    const QByteArray path = "artists" + query({{"account_id", filled(accountId)}});
    return store("updateArtistsList error", path, body, accountId);
}

Task<> SettingsApi::store(QString complaint, QByteArray path, Json body, QString accountId) {
    const auto user = api->session.user();
    co_await api->tell(complaint, withoutWaiting(api->restRequest("POST", path, body)));
    if (!hasEmojis(body) || hasEmojis(co_await storedSettings(accountId))) co_return;
    if (user) api->requireUser(user->id);
    co_await api->tell(complaint, withoutWaiting(api->restRequest("POST", path, withEmojisEscaped(body))));
}

Task<> SettingsApi::deleteArtist(QString artistId) {
    auto request = withoutWaiting(api->restRequest("DELETE", "artists/" + segment(artistId)));
    request.accepts = &isSuccessOrMissing;
    return api->tell("deleteArtist error", std::move(request));
}
