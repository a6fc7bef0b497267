#pragma once
#include "core/values/route.h"

#include <QColor>

#include <optional>

struct MapPin {
    std::optional<GeoPoint> at; // where that isn't known, or isn't on earth, the map leaves the pin out
    QColor color;
    bool operator==(const MapPin &) const = default;
};
