#pragma once
// The projection of web maps makes the world a square: (0, 0) lies at 180° W and 85° N, (1, 1) at the opposite corner.
// Maps repeat it to the left and to the right. At zoom 0 it is one tile, at each further zoom four times as many.
#include "core/values/route.h"

#include <QHash>
#include <QMargins>
#include <QPointF>
#include <QRect>

bool isOnEarth(const GeoPoint &place); // both are numbers, and in range
QPointF projected(const GeoPoint &place);

inline constexpr int tileSide = 256; // in logical pixels

struct MapTile {
    int zoom = 0, column = 0, row = 0;
    bool operator==(const MapTile &) const = default;
};
inline size_t qHash(const MapTile &tile, size_t seed = 0) { return qHashMulti(seed, tile.zoom, tile.column, tile.row); }

// What a map looks at. Pixels are logical ones, counted from the middle of the map.
struct MapCamera {
    QPointF centre = projected({.latitude = 20, .longitude = 0});
    double zoom = leastZoom; // whole where the map rests, so that tiles are as sharp as they came

    static constexpr double leastZoom = 2, mostZoom = 18;

    double worldSide() const { return tileSide * std::exp2(zoom); }
    QPointF pointAt(QPointF pixel) const { return centre + pixel / worldSide(); }

    MapCamera moved(QPointF pixels) const;                   // what lies there comes to the middle
    MapCamera zoomed(double zoom, QPointF fixed = {}) const; // what lies at that pixel stays there
    bool operator==(const MapCamera &) const = default;
};

MapCamera cameraOver(const QList<GeoPoint> &places, QSizeF room); // as near as it can be with all of them in sight
// The same for a view whose edges are to stay free.
MapCamera cameraOver(const QList<GeoPoint> &places, QSizeF view, const QMargins &edges, double mostZoom);

// On the way from one view to another, whose zoom may differ.
MapCamera between(const MapCamera &from, const MapCamera &to, double progress);

// What a map looks at in whole pixels of the screen, counted from its upper left corner.
class MapFrame {
public:
    MapFrame(const MapCamera &camera, QSize size, double pixelRatio);

    QPointF pixelOf(QPointF point) const { return point * world - corner; }

    struct Tile {
        MapTile tile;
        QRect box;
    };
    QList<Tile> tiles() const; // all that are in sight, those in the middle first

    double ratio; // of these pixels to logical ones
    QSize size;
    double world;   // its side
    QPointF corner; // of this view on the world
    int tileZoom;
    bool operator==(const MapFrame &) const = default;
};
