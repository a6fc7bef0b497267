#pragma once
// Venues on a map: the more often the artists of the research played there, the stronger is the colour of the pin.
#include "core/values/map_pin.h"
#include "core/values/records.h"
#include "features/tours/domain/venue.h"

#include <QSet>

#include <array>

struct VenuePinColor {
    const char *name;
    QRgb color;
};
inline constexpr std::array venuePinColors{
    VenuePinColor{"Red", 0xFFEF5350},    VenuePinColor{"Blue", 0xFF42A5F5},   VenuePinColor{"Green", 0xFF34D399},
    VenuePinColor{"Purple", 0xFFAB47BC}, VenuePinColor{"Orange", 0xFFFFA726},
};

// One for each venue; what is in the tour has the full colour.
QList<MapPin> pinsOf(const QList<Shared<Venue>> &venues, const QSet<QString> &savedKeys, const QColor &fullColor);
