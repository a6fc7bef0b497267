#include "features/tour_overview/domain/route_pins.h"

#include "features/tours/domain/itinerary.h"

namespace {

constexpr quint32 green = 0xFF16A34A, red = 0xFFE5484D, blue = 0xFF2563EB;

} // namespace

RoutePins routePins(const ItineraryDays &days, const QList<std::optional<GeoPoint>> &places) {
    RoutePins found;
    for (qsizetype i = 0; i < std::min(days.size(), places.size()); ++i) {
        if (!places[i]) continue;
        const ItineraryItem &day = *days[i];
        const QString venue = day.venueName.trimmed();
        found.pins << MapPin{.at = places[i],
                             .color = QColor::fromRgba(red),
                             .label = venue.isEmpty() ? day.locationName.section(',', 0, 0).trimmed() : venue};
        found.days << i;
    }
    if (found.pins.isEmpty()) return found;
    found.pins.first().color = QColor::fromRgba(green);
    found.pins.first().label.prepend("Start: ");
    found.pins.move(0, found.pins.size() - 1); // on top of the others
    found.days.move(0, found.days.size() - 1);
    return found;
}

MapLine routeLine(const QList<GeoPoint> &road, const QList<std::optional<GeoPoint>> &places) {
    if (!road.isEmpty()) return {.points = road, .color = QColor::fromRgba(blue), .width = 4};
    MapLine straight{.color = QColor::fromRgba(blue), .width = 2};
    straight.color.setAlphaF(0.5);
    for (const auto &place : places)
        if (place) straight.points << *place;
    return straight;
}
