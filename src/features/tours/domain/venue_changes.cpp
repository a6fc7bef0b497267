#include "features/tours/domain/venue_changes.h"

#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/removed_candidates.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_names.h"

namespace {

auto hasKey(const QString &key) {
    return [key](const Shared<Venue> &venue) { return venue->key() == key; };
}

QHash<QString, qsizetype> placesIn(const QList<Shared<Venue>> &venues) {
    QHash<QString, qsizetype> places;
    for (qsizetype i = venues.size() - 1; i >= 0; --i) places.insert(venues[i]->key(), i);
    return places;
}

} // namespace

QSet<QString> keysOf(const QList<Shared<Venue>> &venues) {
    QSet<QString> keys;
    for (const auto &venue : venues) keys << venue->key();
    return keys;
}

void putAll(QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &given) {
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

Tour withSavedVenues(Tour tour, const QList<Shared<Venue>> &venues) {
    putAll(tour.savedVenues, venues);
    const auto saved = placesIn(venues);
    tour.discoveredVenues.removeIf([&saved](const Shared<Venue> &venue) { return saved.contains(venue->key()); });
    return tour;
}

Shared<Venue> savedHall(const Tour &tour, const Venue &venue) {
    const QString key = venue.key(), name = loose(venue.venueName);
    const QStringList town = placeParts(venue.location);
    Shared<Venue> hall;
    for (const auto &saved : tour.savedVenues) {
        if (saved->key() == key) return saved;
        if (!hall && loose(saved->venueName) == name && isSamePlace(placeParts(saved->location), town)) hall = saved;
    }
    return hall;
}

Tour withVenueSavedOnce(Tour tour, const Shared<Venue> &venue) {
    const bool isSaved = std::ranges::any_of(tour.savedVenues, hasKey(venue->key()));
    return isSaved ? tour : withSavedVenues(std::move(tour), {venue});
}

Tour withoutSavedVenue(Tour tour, const QString &key) {
    tour.savedVenues.removeIf(hasKey(key));
    return tour;
}

Tour withDiscoveredVenues(Tour tour, const QList<Shared<Venue>> &venues) {
    const auto saved = placesIn(tour.savedVenues);
    auto candidates = venues;
    candidates.removeIf([&saved](const Shared<Venue> &venue) { return saved.contains(venue->key()); });
    putAll(tour.discoveredVenues, candidates);
    return withCandidatesAllowed(std::move(tour), keysOf(venues));
}

Tour withVenuesEdited(Tour tour, const QSet<QString> &keys, const VenueEdit &edit) {
    for (auto *venues : {&tour.savedVenues, &tour.discoveredVenues})
        for (auto &venue : *venues) {
            if (!keys.contains(venue->key())) continue;
            if (Venue edited = edit(*venue); edited != *venue) venue = shared(std::move(edited));
        }
    return tour;
}

QSet<QString> keysOfHalls(const Tour &tour, const QSet<QString> &venueKeys) {
    if (venueKeys.isEmpty()) return {};
    QMultiHash<QString, QString> towns; // by name
    for (const auto &venue : tour.savedVenues)
        if (venueKeys.contains(venue->key())) towns.insert(loose(venue->venueName), venue->location);
    QSet<QString> keys;
    for (const auto &venue : tour.savedVenues) {
        const auto [first, last] = towns.equal_range(loose(venue->venueName));
        const auto isThere = [&venue](const QString &town) { return isSameTown(town, venue->location); };
        if (std::any_of(first, last, isThere)) keys << venue->key();
    }
    return keys;
}

Tour withContacted(Tour tour, const QSet<QString> &venueKeys, bool contacted) {
    const QSet<QString> keys = keysOfHalls(tour, venueKeys);
    return withVenuesEdited(std::move(tour), keys, [contacted](Venue venue) {
        venue.contacted = contacted;
        return venue;
    });
}
