#pragma once
// Which venues may take the place of one that fell through: those of the same city that are not on the itinerary yet.
#include "core/values/route.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/venues/domain/venue_filters.h"

// The countries and sizes of the main list count. Venues of unknown capacity pass and come last.
QList<Shared<Venue>> replacementsFor(const ItineraryItem &day, const ItineraryDays &days,
                                     const QList<Shared<Venue>> &known, const VenueFilters &filters);

QList<Shared<Venue>> knownCapacityFirst(const QList<Shared<Venue>> &venues);

// Where the night before is played.
std::optional<GeoPoint> originOf(const ItineraryItem &day, const ItineraryDays &days,
                                 const QList<Shared<Venue>> &known);

// Those of a chosen size first, the nearest of them before the others; then those whose place is unknown.
QList<Shared<Venue>> nearestFirst(QList<Shared<Venue>> venues, const GeoPoint &origin, const QStringList &sizes);

// Those that are shown already keep their places, and the others follow: the list may be about to be clicked.
QList<Shared<Venue>> withoutMoving(const QList<Shared<Venue>> &shown, const QList<Shared<Venue>> &now);

// Where the venues of unknown capacity begin: at the end when there is none.
qsizetype firstOfUnknownCapacity(const QList<Shared<Venue>> &venues);

// The venue as an open show in the place of what the user saw. One that isn't saved yet is saved.
Tour withReplacement(Tour tour, const ItineraryItem &seen, const Shared<Venue> &venue, const QString &summary = {});
