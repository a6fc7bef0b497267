#include "core/services/settings_api.h"

#include "core/errors/api_exception.h"
#include "features/artists/domain/artist.h"
#include "features/settings/domain/app_settings.h"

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

} // namespace

Task<JsonObject> SettingsApi::fetchAllUserData() {
    const QByteArray path = "user-data" + query({{"summary", "true"}, api->cacheBreaker()});
    return api->ask("fetchAllUserData error", withoutWaiting(api->restRequest("GET", path)), &userDataIn);
}

Task<JsonObject> SettingsApi::fetchUserSettings(QString accountId) {
    const QByteArray path = "user-settings" + query({api->cacheBreaker(), {"account_id", filled(accountId)}});
    return api->ask("fetchUserSettings error", withoutWaiting(api->restRequest("GET", path)), &settingsIn);
}

Task<> SettingsApi::updateUserSettings(JsonObject settings) {
    return api->tell("updateUserSettings error", withoutWaiting(api->restRequest("POST", "user-settings", settings)));
}

Task<> SettingsApi::updateArtistsList(QList<Artist> artists, QString accountId) {
    Json::List body;
    for (const auto &artist : artists) body << artist.toMap();
    const QByteArray path = "artists" + query({{"account_id", filled(accountId)}});
    return api->tell("updateArtistsList error", withoutWaiting(api->restRequest("POST", path, body)));
}

Task<> SettingsApi::deleteArtist(QString artistId) {
    auto request = withoutWaiting(api->restRequest("DELETE", "artists/" + segment(artistId)));
    request.accepts = &isSuccessOrMissing;
    return api->tell("deleteArtist error", std::move(request));
}
