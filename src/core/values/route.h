#pragma once
#include <QList>

struct GeoPoint { // in degrees
    double latitude = 0;
    double longitude = 0;
    bool operator==(const GeoPoint &) const = default;
};

struct Route {
    QList<GeoPoint> points; // in travel order; empty when there is none
    double distance = 0;    // in kilometres
    bool operator==(const Route &) const = default;
};
