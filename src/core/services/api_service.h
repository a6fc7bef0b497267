#pragma once
// The one client of the Velquarin web service. Its operations lie in one source file for each topic: api_service_tours,
// _settings, _guests, _ai, _texts, _research, _places, _venues.
//
// Where nothing else is said an operation never fails: it logs what went wrong and gives an empty answer. Operations
// that look something up for venues change no venue; they give what they found under the venue's key.
#include "core/async/clock.h"
#include "core/http/http_client.h"
#include "core/http/web_address.h"
#include "core/platform/connectivity.h"
#include "core/platform/installation.h"
#include "core/services/api_session.h"
#include "core/values/records.h"
#include "core/values/route.h"
#include "features/tours/domain/venue_findings.h"

struct Artist;
struct Guest;
struct ItineraryItem;
struct MediaOutlet;
struct Tour;

struct AiAnswer {
    QString content; // empty when the endpoint gave none
    Json error;      // what it reported, null when nothing
};

struct MediaContact { // "N/A" for what was not found, "Error" in all when the lookup failed
    QString firstName, lastName, email;
};

struct BookingContact { // likewise
    QString firstName, lastName, email, phone, website, linkedIn;
};

struct MediaGroup {
    QString name; // "Newspapers"
    QList<Shared<MediaOutlet>> outlets;
};

// In whose name a change is sent that was made earlier. Refused when somebody else is signed in by now.
struct Sender {
    std::optional<QString> userId;       // else whoever is signed in
    std::optional<QString> actingUserId; // on whose behalf, else as it is now
};

class ApiService : public QObject {
public:
    struct Needs {
        Installation installation;
        ApiSession session;
        std::shared_ptr<Connectivity> connectivity;
        std::shared_ptr<Clock> clock;
    };
    explicit ApiService(Needs needs);

    // Tours. What keeps them in step with the web service does not wait for a network.

    // Creates the tour or replaces it as a whole. Gives the tour as the web service has it now: maybe only its header,
    // and empty when it could not be read back. Throws when the web service did not confirm it.
    Task<JsonObject> createTour(Tour tour, QString accountId = {}, Sender sender = {});
    Task<JsonObject> readTour(QString tourId); // throws; HttpFailure with status 404 when there is no such tour
    Task<std::optional<JsonObject>> fetchFullTour(QString tourId);
    Task<QList<Shared<Venue>>> fetchProcessedTourData(QString tourId); // the tour's venues, saved and discovered
    Task<> deleteTour(QString tourId, Sender sender = {});             // throws HttpFailure
    Task<bool> checkTourName(QString name); // whether it is taken; throws when that isn't known within 3 seconds
    Task<bool> syncArtistData(QString tourId, QString artist, Json::List gigRows);

    // The user's data and settings; none of it waits for a network. Writers answer whether the web service took it.
    Task<JsonObject> fetchAllUserData();
    Task<std::optional<JsonObject>> fetchUserSettings(QString accountId = {}); // none when they could not be read
    Task<bool> updateUserSettings(JsonObject settings);
    Task<bool> updateArtistsList(QList<Artist> artists, QString accountId = {});
    Task<bool> deleteArtist(QString artistId);

    // Guests. These throw.
    Task<QList<Guest>> getGuests();
    Task<JsonObject> addGuest(QString email, QString name); // the new guest's id, and the password it is shown once
    Task<> sendInvitationEmail(qint64 guestId);
    Task<> updateGuestPermissions(Guest guest); // as they stand in the record
    Task<> revokeGuest(qint64 guestId);
    Task<> assignTourToGuest(QString tourId, qint64 guestId);
    Task<> unassignTourFromGuest(QString tourId, qint64 guestId);

    // The AI endpoint. Throws AiServiceUnavailableException when it stays overloaded.
    Task<AiAnswer> performAiRequest(QString prompt, std::stop_token stop = {});
    static QString cleanJsonResponse(const QString &answer);              // what of it should be JSON
    static std::optional<Json> decodeJsonResponse(const QString &answer); // for everyone who asked for JSON

    // Texts. None when the endpoint failed.
    Task<std::optional<QString>> generatePressRelease(QString guidance, QString mode, Shared<ItineraryItem> show,
                                                      Tour tour);
    Task<std::optional<QString>> generateLegalDocument(QString documentType, JsonObject details);
    Task<std::optional<QString>> generateDocumentFromTemplate(JsonObject details, QString documentType);
    Task<std::optional<QString>> generateShowDescription(QString artist, QString location, QString venueName);
    Task<MediaContact> fetchMediaContact(MediaOutlet outlet);
    Task<QList<MediaGroup>> fetchLocalMedia(QString location, QStringList scopes, QString searchSource);
    Task<BookingContact> fetchBookingContact(Venue venue, QStringList failedEmails = {});

    // Research.
    // Page text about a venue goes by its key.
    Task<QList<FoundCapacity>> fetchCapacities(QList<Shared<Venue>> venues,
                                               QHash<QString, QString> searchContexts = {});
    Task<QList<FoundCapacity>> enrichVenuesWithCapacities(QList<Shared<Venue>> venues); // asks for missing ones only
    Task<QStringList> generateTourCities(QStringList locations, std::optional<int> days = {}); // throws

    // Places and roads.
    using GeocodeProgress = std::function<void(int number, int count, const QString &venueName)>;
    // Throws when nobody is signed in.
    Task<QList<FoundCoordinates>> fetchGeocodes(QList<Shared<Venue>> venues, GeocodeProgress onProgress = {},
                                                std::stop_token stop = {});
    Task<Route> fetchRoute(QList<GeoPoint> waypoints);

    // The venue data that all users share.
    Task<QStringList> searchLocations(QString text, QStringList countries = {});
    Task<QStringList> searchCountries(QString text);
    Task<QStringList> fetchVenueTypes(QStringList countries);
    Task<QList<Shared<Venue>>> searchVenuesInCity(QString location, QStringList countries = {});
    Task<QList<Shared<Venue>>> fetchVenuesByArtists(QStringList artists);
    Task<Shared<Venue>> fetchVenueContactInfo(QString venueId); // null when there is none
    Task<QList<Shared<Venue>>> enrichVenuesWithContacts(QList<Shared<Venue>> venues);
    Task<JsonObject> verifyEmails(QStringList emails);
    Task<JsonObject> fetchVenueScores(QStringList venueIds); // "score" and "tier" by venue id
    Task<> updateGlobalVenue(Venue venue);
    // Does not wait for a network; answers whether the web service did it.
    Task<bool> deleteSavedVenue(QString tourId, QString venueKey);

private:
    // A request in the name of the signed-in user. The path lies below the REST base and is percent-encoded:
    // "tours/" + segment(id) + query({...}).
    HttpRequest restRequest(const QByteArray &method, const QByteArray &path, const Json &body = {}) const;
    HttpRequest authorised(HttpRequest request) const;
    void requireUser(const std::optional<QString> &id) const; // throws when somebody else is signed in
    QString cacheBreaker() const;
    Task<HttpAnswer> send(HttpRequest request) { return client.send(std::move(request)); }
    Task<> mustBeDone(QString operation, HttpRequest request); // logs its failure and throws it
    Task<bool> isDone(QString operation, HttpRequest request); // likewise, but answers false

    Task<FoundCoordinates> geocode(Shared<Venue> venue, std::stop_token stop);
    Task<Json::List> placesNamed(QString name, std::stop_token stop);
    Task<Route> fetchRouteFromOsrm(QList<GeoPoint> waypoints); // the public routing service

    const Installation installation;
    const ApiSession session;
    const std::shared_ptr<Clock> clock;
    HttpClient client;
};

// For what keeps local data in step with the web service: it fails at once without a network, and ends when no byte
// comes for 30 seconds.
HttpRequest withoutWaiting(HttpRequest request);

// "[API] getGuests error: Connection refused"
void logApiError(const QString &operation, const std::exception &failure);
