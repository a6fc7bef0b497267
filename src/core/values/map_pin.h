#pragma once
#include "core/values/route.h"

#include <QColor>

#include <optional>

struct MapPin {
    std::optional<GeoPoint> at; // where that isn't known, or isn't on earth, the map leaves the pin out
    QColor color;
    QString label = {}; // above it, where there is room
    bool operator==(const MapPin &) const = default;
};

struct MapLine {
    QList<GeoPoint> points;
    QColor color;
    double width = 4;
    bool operator==(const MapLine &) const = default;
};
