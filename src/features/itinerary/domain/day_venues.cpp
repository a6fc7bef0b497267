#include "features/itinerary/domain/day_venues.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

namespace {

QString loose(const QString &text) { return text.trimmed().toLower(); }
QString looseKey(const QString &name, const QString &place) { return loose(name) + '\n' + loose(place); }

} // namespace

DayVenues::Index::Index(const QList<Shared<Venue>> &venues) {
    byPlace.reserve(venues.size());
    byName.reserve(venues.size());
    // What was inserted last is found first, and the first venue of the list counts.
    for (auto venue = venues.crbegin(); venue != venues.crend(); ++venue) {
        byPlace.insert(looseKey((*venue)->venueName, (*venue)->location), *venue);
        byName.insert(loose((*venue)->venueName), *venue);
    }
}

Shared<Venue> DayVenues::Index::find(const ItineraryItem &day) const {
    if (loose(day.venueName).isEmpty()) return nullptr;
    const auto [first, end] = byPlace.equal_range(looseKey(day.venueName, day.locationName));
    if (first == end) return nullptr;
    const auto isExact = [&day](const Shared<Venue> &venue) {
        return venue->venueName == day.venueName && venue->location == day.locationName;
    };
    const auto exact = std::find_if(first, end, isExact);
    return exact == end ? *first : *exact;
}

DayVenues::DayVenues(const Tour &tour) : savedVenues(tour.savedVenues), discoveredVenues(tour.discoveredVenues) {}

Shared<Venue> DayVenues::saved(const ItineraryItem &day) const { return savedVenues.find(day); }

ContactState DayVenues::contact(const ItineraryItem &day) const {
    if (const auto venue = savedVenues.find(day)) return {venue->contacted, venue->key()};
    if (const auto venue = discoveredVenues.find(day)) return {.isContacted = venue->contacted};
    const QString name = loose(day.venueName);
    if (name.isEmpty()) return {};
    for (const Index *index : {&savedVenues, &discoveredVenues})
        if (const auto venue = index->byName.value(name)) return {.isContacted = venue->contacted};
    return {};
}

bool isAt(const ItineraryItem &day, const Venue &venue) {
    return !loose(day.venueName).isEmpty() &&
           looseKey(day.venueName, day.locationName) == looseKey(venue.venueName, venue.location);
}
