#include "core/values/map_projection.h"

#include <QtMath>

#include <cmath>

bool isOnEarth(const GeoPoint &place) {
    return std::abs(place.latitude) <= 90 && std::abs(place.longitude) <= 180; // not so for what is no number
}

QPointF projected(const GeoPoint &place) {
    constexpr double edge = 85.05112878; // the poles would lie infinitely far away
    const double latitude = qDegreesToRadians(std::clamp(place.latitude, -edge, edge));
    return {0.5 + place.longitude / 360, 0.5 - std::asinh(std::tan(latitude)) / (2 * M_PI)};
}

MapCamera MapCamera::moved(QPointF pixels) const {
    const QPointF to = pointAt(pixels);
    return {.centre = {to.x(), std::clamp(to.y(), 0.0, 1.0)}, .zoom = zoom};
}

MapCamera MapCamera::zoomed(double to, QPointF fixed) const {
    const MapCamera above{.centre = pointAt(fixed), .zoom = std::clamp(to, leastZoom, mostZoom)};
    return above.moved(-fixed);
}

MapCamera cameraOver(const QList<GeoPoint> &places, QSizeF room) {
    if (places.isEmpty()) return {};
    QPointF from(1, 1), to(0, 0);
    for (const GeoPoint &place : places) {
        const QPointF point = projected(place);
        from = {std::min(from.x(), point.x()), std::min(from.y(), point.y())};
        to = {std::max(to.x(), point.x()), std::max(to.y(), point.y())};
    }
    const QPointF extent = to - from; // of one place it is nothing, and the map as near as it goes
    const double tiles = std::min(std::max(room.width(), 1.0) / extent.x(), std::max(room.height(), 1.0) / extent.y());
    return MapCamera{.centre = (from + to) / 2}.zoomed(std::floor(std::log2(tiles / tileSide)));
}

MapCamera cameraOver(const QList<GeoPoint> &places, QSizeF view, const QMargins &edges, double mostZoom) {
    const QRectF room = QRectF(QPointF(), view) - edges;
    const MapCamera camera = cameraOver(places, room.size());
    const QPointF aside = room.center() - QRectF(QPointF(), view).center();
    return camera.zoomed(std::min(camera.zoom, mostZoom)).moved(-aside);
}

MapCamera between(const MapCamera &from, const MapCamera &to, double progress) {
    const double zoom = std::lerp(from.zoom, to.zoom, progress);
    const double start = from.worldSide(), end = to.worldSide();
    if (std::abs(from.zoom - to.zoom) < 0.001)
        return {.centre = from.centre + (to.centre - from.centre) * progress, .zoom = zoom};
    // One point of the map lies at the same pixel in both views: the one that the user zooms at. It stays there.
    const QPointF fixed = (to.centre * end - from.centre * start) / (end - start);
    return {.centre = fixed - (fixed - from.centre) * start / MapCamera{.zoom = zoom}.worldSide(), .zoom = zoom};
}

MapFrame::MapFrame(const MapCamera &camera, QSize logical, double ratio)
    : ratio(ratio),
      size(int(std::ceil(logical.width() * ratio)), int(std::ceil(logical.height() * ratio))),
      world(camera.worldSide() * ratio),
      corner(std::round(camera.centre.x() * world - size.width() / 2.0),
             std::round(camera.centre.y() * world - size.height() / 2.0)),
      tileZoom(int(std::lround(camera.zoom))) {}

QList<MapFrame::Tile> MapFrame::tiles() const {
    const int count = 1 << tileZoom;
    const double side = world / count;
    // Of a column or row. Who goes round the world a thousand times leaves the range of int.
    const auto edge = [side](qint64 index, double start) { return int(std::lround(double(index) * side - start)); };
    const auto first = [side](double start) { return qint64(std::floor(start / side)); };
    QList<Tile> found;
    for (qint64 row = std::max<qint64>(0, first(corner.y())); row < count && edge(row, corner.y()) < size.height();
         ++row)
        for (qint64 column = first(corner.x()); edge(column, corner.x()) < size.width(); ++column) {
            const QPoint from(edge(column, corner.x()), edge(row, corner.y()));
            const QPoint to(edge(column + 1, corner.x()) - 1, edge(row + 1, corner.y()) - 1);
            found << Tile{{tileZoom, int((column % count + count) % count), int(row)}, QRect(from, to)};
        }
    const QPoint middle = QRect(QPoint(), size).center();
    std::ranges::sort(found, {}, [middle](const Tile &tile) { return (tile.box.center() - middle).manhattanLength(); });
    return found;
}
