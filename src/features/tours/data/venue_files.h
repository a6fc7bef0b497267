#pragma once
// What research found for a tour, in the tour's folder: tables of venues as CSV in "data", one for each source, and
// venue_cache.json with all that is known of each venue by now. Changes of one tour's files follow each other. Where
// nothing else is said an operation never fails: it logs what went wrong, and the files stay as they were.
#include "core/async/serial_queue.h"
#include "core/services/tour_api.h"
#include "features/tours/data/tour_key.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/domain/venue_rows.h"

class VenueFiles : public QObject {
public:
    VenueFiles(std::shared_ptr<TourApi> api, QString toursFolder)
        : api(std::move(api)), toursFolder(std::move(toursFolder)) {}

    // Each venue once, the most often mentioned first. Without any table the web service is asked, and its answer kept.
    // Throws when a table can't be read.
    Task<QList<Shared<Venue>>> processVenueData(QString userId, Shared<Tour> tour);

    // What the tour and its tables hold beside the saved venues, without asking the web service. With a slug those that
    // only this artist's shows have led to.
    Task<QList<Shared<Venue>>> candidates(QString userId, Shared<Tour> tour, QString onlyOfSlug = {});

    Task<> appendVenuesToCsv(TourKey tour, QString table, QList<Shared<Venue>> venues);
    Task<> updateCsvsWithEnrichedData(TourKey tour); // with what the cache knows; throws
    // Of one artist; slugs are those of the tour's artists, which tell apart two of the same name.
    Task<> saveArtistCsv(TourKey tour, QString slug, QStringList slugs, QList<JsonObject> gigRows,
                         bool sawEveryPage); // throws
    Task<> deleteArtistCsv(TourKey tour, QString slug, QStringList slugs);
    Task<> clearAllArtistData(TourKey tour); // every table

    Task<VenuesByKey> readTourVenueCache(TourKey tour);
    Task<> updateVenuesInTourCache(TourKey tour, QList<Shared<Venue>> venues); // in place of what it has of them
    // Edits what it has of them by then; one that it doesn't have is taken as it is given. Throws.
    Task<> editVenuesInTourCache(TourKey tour, QList<Shared<Venue>> venues, VenueEdit edit);

    // The tour itself gets them by withVenuesFound().
    Task<> saveVenueDiscoveryData(TourKey tour,
                                  QList<Shared<Venue>> venues); // to the cache and the tables that know them
    Task<> saveLeadsToDiscovery(TourKey tour, QList<Shared<Venue>> venues); // to the cache and a table of their own

    Task<> idle() { return changes.idle(); } // until every change that has begun is over

private:
    QString folderOf(const TourKey &tour) const { return toursFolder + "/" + tour.userId + "/" + tour.tourId; }
    Task<QList<Shared<Venue>>> askWebService(Shared<Tour> tour);
    Task<> inTurn(TourKey tour, std::function<void()> work); // throws
    Task<> change(TourKey tour, std::function<void()> work, QString failure);
    Task<> changeCache(TourKey tour, std::function<void(JsonObject &cache)> edit); // throws

    const std::shared_ptr<TourApi> api;
    const QString toursFolder;
    SerialQueue changes; // by tour
};
