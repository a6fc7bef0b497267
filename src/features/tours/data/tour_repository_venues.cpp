// The saved and the discovered venues of a tour. One that is saved is no candidate any more.
#include "core/log/debug_print.h"
#include "core/values/ids.h"
#include "features/tours/data/tour_repository.h"
#include "features/tours/domain/saved_venues.h"

namespace {

using Venues = Records<Venue>;

QHash<QString, qsizetype> placesIn(const Venues &venues) {
    QHash<QString, qsizetype> places;
    for (qsizetype i = venues.size() - 1; i >= 0; --i) places.insert(venues[i]->key(), i);
    return places;
}

// Each in place of the first with its key, else at the end.
void putAll(Venues &venues, const QList<Shared<Venue>> &given) {
    auto places = placesIn(venues);
    for (const auto &venue : given) {
        const auto place = places.constFind(venue->key());
        if (place != places.constEnd()) {
            venues[*place] = venue;
            continue;
        }
        places.insert(venue->key(), venues.size());
        venues << venue;
    }
}

VenuesByKey byKey(const QList<Shared<Venue>> &venues) {
    VenuesByKey found;
    for (const auto &venue : venues) found.insert(venue->key(), venue);
    return found;
}

} // namespace

Task<> TourRepository::addDiscoveredVenuesToTour(QString userId, QString tourId, QList<Shared<Venue>> venues) {
    if (venues.isEmpty()) co_return;
    co_await change(userId, tourId, [venues](Tour tour) {
        const auto saved = placesIn(tour.savedVenues);
        auto candidates = venues;
        candidates.removeIf([&saved](const Shared<Venue> &venue) { return saved.contains(venue->key()); });
        putAll(tour.discoveredVenues, candidates);
        return tour;
    });
}

Task<> TourRepository::saveVenuesToTour(QString userId, QString tourId, QList<Shared<Venue>> venues) {
    if (venues.isEmpty()) co_return;
    co_await change(userId, tourId, [venues](Tour tour) {
        putAll(tour.savedVenues, venues);
        const auto saved = placesIn(Venues(venues));
        tour.discoveredVenues.removeIf([&saved](const Shared<Venue> &venue) { return saved.contains(venue->key()); });
        return tour;
    });
}

Task<> TourRepository::updateSavedVenue(QString userId, QString tourId, Venue venue) {
    co_await change(userId, tourId, [venue](Tour tour) {
        if (placesIn(tour.savedVenues).contains(venue.key())) putAll(tour.savedVenues, {shared(venue)});
        return tour;
    });
}

Task<> TourRepository::updateVenueDatesAndSchedule(QString userId, QString tourId, QString venueKey, Venue venue) {
    co_await change(userId, tourId,
                    [venueKey, venue](const Tour &tour) { return withSavedVenue(tour, venueKey, venue); });
}

Task<> TourRepository::deleteSavedVenue(QString userId, QString tourId, QString venueKey) {
    co_await change(userId, tourId, [venueKey](Tour tour) {
        tour.savedVenues.removeIf([&venueKey](const Shared<Venue> &venue) { return venue->key() == venueKey; });
        return tour;
    });
}

// ---- what research found ----

Task<QList<Shared<Venue>>> TourRepository::processVenueData(QString userId, QString tourId) {
    const TourRef tour = co_await getTour(userId, tourId);
    if (!tour) co_return {};
    co_return co_await venueFiles.summary(folderOf({userId, tourId}), tour);
}

Task<> TourRepository::appendVenuesToCsv(QString userId, QString tourId, QString fileName,
                                         QList<Shared<Venue>> venues) {
    return venueFiles.append(folderOf({userId, tourId}), fileName, venues);
}

Task<> TourRepository::updateCsvsWithEnrichedData(QString userId, QString tourId) {
    return venueFiles.enrichTables(folderOf({userId, tourId}));
}

Task<VenuesByKey> TourRepository::readTourVenueCache(QString userId, QString tourId) {
    return venueFiles.readCache(folderOf({userId, tourId}));
}

Task<> TourRepository::updateVenuesInTourCache(QString userId, QString tourId, VenuesByKey venues) {
    return venueFiles.addToCache(folderOf({userId, tourId}), venues);
}

Task<> TourRepository::saveVenueDiscoveryData(QString userId, QString tourId, QList<Shared<Venue>> venues) {
    co_await addDiscoveredVenuesToTour(userId, tourId, venues);
    if (venues.isEmpty()) co_return;
    co_await updateVenuesInTourCache(userId, tourId, byKey(venues));
    try {
        co_await updateCsvsWithEnrichedData(userId, tourId);
    } catch (const std::runtime_error &error) {
        debugPrint("[REPO] Error updating venue cache in wizard: " + QString::fromUtf8(error.what()));
    }
}

Task<> TourRepository::saveLeadsToDiscovery(QString userId, QString tourId, QList<Shared<Venue>> venues) {
    co_await updateVenuesInTourCache(userId, tourId, byKey(venues));
    co_await appendVenuesToCsv(userId, tourId, "Discovered_Venues.csv", venues);
}

Task<> TourRepository::deleteArtistCsv(QString userId, QString tourId, QString artistName) {
    if (safePathPart(artistName)) co_await venueFiles.removeTables(folderOf({userId, tourId}), artistName);
}

Task<> TourRepository::clearAllArtistData(QString userId, QString tourId) {
    co_await venueFiles.removeTables(folderOf({userId, tourId}));
    co_await change(userId, tourId, [](Tour tour) {
        tour.primaryArtistSlugs.clear();
        return tour;
    });
}
