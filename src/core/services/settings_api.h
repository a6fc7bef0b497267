#pragma once
// The signed-in user's data, the settings of accounts and their artists. None of this waits for a network.
#include "core/services/api_service.h"

struct Artist;

class SettingsApi : public QObject {
public:
    explicit SettingsApi(std::shared_ptr<ApiService> api) : api(std::move(api)) {}

    Task<JsonObject> fetchAllUserData();                        // a summary, the tours' headers among it
    Task<JsonObject> fetchUserSettings(QString accountId = {}); // empty while the account has none
    Task<> updateUserSettings(JsonObject settings);
    Task<> updateArtistsList(QList<Artist> artists, QString accountId = {});
    Task<> deleteArtist(QString artistId); // also one that is gone already

private:
    Task<JsonObject> storedSettings(QString accountId);
    Task<> store(QString complaint, QByteArray path, Json body, QString accountId);

    const std::shared_ptr<ApiService> api;
};
