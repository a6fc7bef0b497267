#include "core/services/api_service.h"

#include "core/errors/api_exception.h"
#include "features/artists/domain/artist.h"

Task<JsonObject> ApiService::fetchAllUserData() {
    try {
        const auto answer = co_await send(
            withoutWaiting(restRequest("GET", "user-data" + query({{"summary", "true"}, {"_t", cacheBreaker()}}))));
        co_return answer.status == 200 ? answer.json.map() : JsonObject();
    } catch (const std::exception &failure) {
        logApiError("fetchAllUserData", failure);
        co_return {};
    }
}

Task<std::optional<JsonObject>> ApiService::fetchUserSettings(QString accountId) {
    try {
        const auto answer = co_await send(withoutWaiting(
            restRequest("GET", "user-settings" + query({{"_t", cacheBreaker()}, {"account_id", filled(accountId)}}))));
        // An account without settings may answer with an empty list or with nothing. A page of another kind is no
        // answer of the web service: taken for one, it would let the local defaults replace the account's settings.
        const bool isEmpty = answer.json.isNull() || answer.json == Json(Json::List());
        if (answer.status != 200 || !(answer.json.isMap() || isEmpty))
            throw ApiException("The web service gave no settings");
        co_return answer.json.map();
    } catch (const std::exception &failure) {
        logApiError("fetchUserSettings", failure);
        co_return std::nullopt;
    }
}

Task<bool> ApiService::updateUserSettings(JsonObject settings) {
    co_return co_await isDone("updateUserSettings", withoutWaiting(restRequest("POST", "user-settings", settings)));
}

Task<bool> ApiService::updateArtistsList(QList<Artist> artists, QString accountId) {
    Json::List body;
    for (const auto &artist : artists) body << artist.toMap();
    const auto path = "artists" + query({{"account_id", filled(accountId)}});
    co_return co_await isDone("updateArtistsList", withoutWaiting(restRequest("POST", path, body)));
}

Task<bool> ApiService::deleteArtist(QString artistId) {
    co_return co_await isDone("deleteArtist", withoutWaiting(restRequest("DELETE", "artists/" + segment(artistId))));
}
