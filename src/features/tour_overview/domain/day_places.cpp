#include "features/tour_overview/domain/day_places.h"

#include "core/values/distance.h"
#include "core/values/fields.h"
#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_names.h"

namespace {

constexpr double roadsAreLonger = 1.3; // than the way of a bird

QStringList partsOf(const QString &place) {
    QStringList parts;
    for (const QString &part : place.split(',')) parts << loose(part);
    parts.removeAll(QString());
    return parts;
}

std::optional<GeoPoint> pointOf(const Venue &venue) {
    const auto latitude = as::numberInText(venue.latitude), longitude = as::numberInText(venue.longitude);
    if (latitude.value_or(0) == 0 || longitude.value_or(0) == 0) return {};
    return GeoPoint{*latitude, *longitude};
}

} // namespace

DayPlaces::DayPlaces(const Tour &tour) {
    for (qsizetype i = tour.savedVenues.size() - 1; i >= 0; --i) { // the hash gives the latest first
        const Venue &venue = *tour.savedVenues[i];
        const QStringList place = partsOf(venue.location);
        const auto point = pointOf(venue);
        if (point && !place.isEmpty()) towns.insert(place.first(), {loose(venue.venueName), place, *point});
    }
}

std::optional<GeoPoint> DayPlaces::of(const ItineraryItem &day) const {
    const QString name = loose(day.venueName);
    const QStringList place = partsOf(day.locationName);
    if (place.isEmpty()) return {};
    const Known *alike = nullptr, *inTown = nullptr;
    const auto [first, end] = towns.equal_range(place.first());
    for (auto each = first; each != end; ++each) {
        if (!isSamePlace(each->place, place)) continue;
        if (!inTown) inTown = &*each;
        if (name.isEmpty() || each->name.isEmpty()) continue;
        if (each->name == name) return each->point;
        if (!alike && (each->name.contains(name) || name.contains(each->name))) alike = &*each;
    }
    const Known *found = alike ? alike : inTown;
    return found ? std::optional(found->point) : std::nullopt;
}

QList<GeoPoint> waypointsOf(const QList<std::optional<GeoPoint>> &places) {
    QList<GeoPoint> waypoints;
    for (const auto &place : places)
        if (place && (waypoints.isEmpty() || waypoints.last() != *place)) waypoints << *place;
    return waypoints;
}

double roughDistance(const QList<GeoPoint> &waypoints) {
    double metres = 0;
    for (qsizetype i = 1; i < waypoints.size(); ++i)
        metres += std::round(distanceInMetres(waypoints[i - 1], waypoints[i]).value_or(0));
    return metres / 1000 * roadsAreLonger;
}
