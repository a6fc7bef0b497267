#pragma once
// A tour as a map shows it.
#include "core/values/map_pin.h"
#include "features/tours/domain/itinerary_days.h"

struct RoutePins {
    QList<MapPin> pins;
    QList<qsizetype> days; // of each pin, by its position in the itinerary
};
// Labelled with their venue, else their town. The start comes last, on top of the others.
RoutePins routePins(const ItineraryDays &days, const QList<std::optional<GeoPoint>> &places);

// The road, or straight lines where none is known.
MapLine routeLine(const QList<GeoPoint> &road, const QList<std::optional<GeoPoint>> &places);
