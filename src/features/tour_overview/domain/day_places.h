#pragma once
// Where the days of a tour are, and how far it is from one to the next.
#include "core/values/route.h"
#include "features/tours/domain/itinerary_days.h"

// The saved venues whose coordinates are known lend them to the days at their place: to those that name them, else to
// any in that town.
class DayPlaces {
public:
    explicit DayPlaces(const Tour &tour);
    std::optional<GeoPoint> of(const ItineraryItem &day) const;

private:
    struct Known {
        QString name;
        QStringList place; // its parts
        GeoPoint point;
    };
    QMultiHash<QString, Known> towns; // by their first part, in the order of the venues
};

QList<GeoPoint>
waypointsOf(const QList<std::optional<GeoPoint>> &places); // without the unknown, and none twice in a row
double roughDistance(const QList<GeoPoint> &waypoints);    // in kilometres, where no road is known
