#pragma once
// The tours as the web service keeps them, and the venues that it found for them. None of this waits for a network.
#include "core/services/api_service.h"
#include "core/values/records.h"

struct Tour;
struct Venue;

// In whose name a change is sent that was made earlier. Refused when somebody else is signed in by now.
struct Sender {
    std::optional<QString> userId;       // else whoever is signed in
    std::optional<QString> actingUserId; // on whose behalf, else as it is now
};

class TourApi : public QObject {
public:
    explicit TourApi(std::shared_ptr<ApiService> api) : api(std::move(api)) {}

    // Creates the tour or replaces it as a whole, with further members beside its own, and without those that are null
    // here. Gives the tour as the web service has it now: maybe only its header, and empty when it could not be read back
    // or wasn't to be.
    Task<JsonObject> createTour(Tour tour, QString accountId = {}, Sender sender = {}, JsonObject alsoStored = {},
                                bool isReadBack = true);
    // HttpFailure with status 404 when there is no such tour. Most of it is read faster when it is like one that is known.
    Task<JsonObject> fetchFullTour(QString tourId, Shared<Tour> like = {});
    Task<> deleteTour(QString tourId, Sender sender = {});
    Task<> deleteSavedVenue(QString tourId, QString venueKey);
    Task<bool> checkTourName(QString name); // whether it is taken; fails when that isn't known within 3 seconds

    Task<QList<Shared<Venue>>> fetchProcessedTourData(QString tourId); // saved and discovered
    Task<QList<Shared<Venue>>> fetchVenuesByArtists(QStringList artists);
    Task<> syncArtistData(QString tourId, QString artist, Json::List gigRows);

private:
    Task<JsonObject> readBack(Tour tour, bool isConfirmed);

    const std::shared_ptr<ApiService> api;
};
