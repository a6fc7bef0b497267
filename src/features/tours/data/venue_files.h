#pragma once
// What research found for a tour, in the tour's folder: tables of venues as CSV in "data", one for each source, and
// venue_cache.json with all that is known of each venue by now. Changes of one tour's files follow each other. Where
// nothing else is said an operation never fails: it logs what went wrong, and the files stay as they were.
#include "core/async/serial_queue.h"
#include "core/services/api_service.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue_rows.h"

class VenueFiles : public QObject {
public:
    explicit VenueFiles(std::shared_ptr<ApiService> api) : api(std::move(api)) {}

    // Each venue once, the most often mentioned first. Without any table the web service is asked, and its answer kept.
    // Throws when a table can't be read.
    Task<QList<Shared<Venue>>> summary(QString folder, Shared<Tour> tour);

    Task<> append(QString folder, QString table, QList<Shared<Venue>> venues);
    Task<> enrichTables(QString folder);                          // with what the cache knows; throws
    Task<> removeTables(QString folder, QString artistName = {}); // of one artist, or all

    Task<VenuesByKey> readCache(QString folder);
    Task<> addToCache(QString folder, VenuesByKey venues); // in place of what it has under their keys

    Task<> idle() { return changes.idle(); } // until every change that has begun is over

private:
    Task<QList<Shared<Venue>>> askWebService(Shared<Tour> tour);
    Task<> change(QString folder, std::function<void()> work, QString failure);

    const std::shared_ptr<ApiService> api;
    SerialQueue changes; // by folder
};
