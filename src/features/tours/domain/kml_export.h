#pragma once
// A plan as a KML document for map programs: its stops that have coordinates, and the road between them.
#include "core/values/route.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/tour.h"

#include <QUrl>

struct TourStop {
    Shared<ItineraryItem> day;
    GeoPoint place;
};
QList<TourStop> stopsOf(const Tour &tour, const TourPlan &plan); // in the order of the days

// Without a route the line runs straight from stop to stop. The icon server has /mapfiles/kml/paddle/.
QString generateKmlContent(const Tour &tour, const TourPlan &plan, const QList<GeoPoint> &route,
                           const QUrl &iconServer);
