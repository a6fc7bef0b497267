#include "features/venues/domain/replacements.h"

#include "core/values/distance.h"
#include "core/values/stable_sort.h"
#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/domain/itinerary_venues.h"
#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/venue_changes.h"
#include "features/venues/domain/venue_facts.h"

namespace {

bool liesIn(const Venue &venue, const QString &city) {
    return std::ranges::any_of(venue.location.split(','),
                               [name = placeName(city)](const QString &part) { return placeName(part) == name; });
}

} // namespace

QList<Shared<Venue>> replacementsFor(const ItineraryItem &day, const ItineraryDays &days,
                                     const QList<Shared<Venue>> &known, const VenueFilters &filters) {
    const QString city = cityOf(day.locationName);
    if (city.isEmpty()) return {};
    const CountryTest countries(filters.mainListSelectedCountries);
    const ItineraryVenues itinerary(days);
    QList<Shared<Venue>> fitting;
    for (const auto &venue : known) {
        const bool fits = liesIn(*venue, city) && countries.holds(venue->location) &&
                          isOfSize(*venue, filters.mainListSelectedSizeRanges, Unknown::Pass);
        if (fits && !itinerary.holds(*venue)) fitting << venue;
    }
    return knownCapacityFirst(fitting);
}

QList<Shared<Venue>> knownCapacityFirst(const QList<Shared<Venue>> &venues) {
    QList<Shared<Venue>> sized, others;
    for (const auto &venue : venues) (capacityIn(venue->capacity) ? sized : others) << venue;
    return sized + others;
}

std::optional<GeoPoint> originOf(const ItineraryItem &day, const ItineraryDays &days,
                                 const QList<Shared<Venue>> &known) {
    const auto before = dayNumbered(days, day.day - 1);
    if (!before || before->venueName.isEmpty()) return {};
    const auto venue = std::ranges::find_if(known, [&before](const auto &each) { return isAt(*before, *each); });
    return venue == known.end() ? std::nullopt : placeOf(**venue);
}

QList<Shared<Venue>> nearestFirst(QList<Shared<Venue>> venues, const GeoPoint &origin, const QStringList &sizes) {
    using Rank = std::tuple<bool, bool, qint64>; // whether its size is another, its place unknown; kilometres
    QList<std::pair<Rank, Shared<Venue>>> ranked;
    for (const auto &venue : std::as_const(venues)) {
        const auto place = placeOf(*venue);
        const double metres = place ? distanceInMetres(origin, *place).value_or(0) : 0;
        const bool isOfOtherSize = !capacityIn(venue->capacity) || !isOfSize(*venue, sizes);
        ranked << std::pair(Rank(isOfOtherSize, !place, qRound64(metres / 1000)), venue);
    }
    stableSort(ranked, [](const auto &a, const auto &b) { return a.first < b.first; });
    venues.clear();
    for (const auto &[rank, venue] : std::as_const(ranked)) venues << venue;
    return venues;
}

QList<Shared<Venue>> withoutMoving(const QList<Shared<Venue>> &shown, const QList<Shared<Venue>> &now) {
    QHash<QString, Shared<Venue>> latest;
    for (const auto &venue : now) latest.insert(venue->key(), venue);
    QList<Shared<Venue>> venues;
    for (const auto &venue : shown) {
        const auto known = latest.take(venue->key());
        venues << (known ? known : venue);
    }
    for (const auto &venue : now)
        if (latest.contains(venue->key())) venues << venue;
    return venues;
}

qsizetype firstOfUnknownCapacity(const QList<Shared<Venue>> &venues) {
    static const QRegularExpression digit("[0-9]");
    const auto found = std::ranges::find_if(
        venues, [](const auto &venue) { return !venue->capacity.value_or(QString()).contains(digit); });
    return found - venues.begin();
}

Tour withReplacement(Tour tour, const ItineraryItem &seen, const Shared<Venue> &venue, const QString &summary) {
    const auto day = dayAsSeen(itineraryOf(tour), seen);
    if (!day) return tour;
    return withVenueOnDay(withVenueSavedOnce(std::move(tour), venue), day->day,
                          {venue->venueName, venue->location, summary});
}
