#pragma once
// A map on paper. It is painted when all its tiles are there, or after some seconds without those that don't come. Where
// none comes there is no picture.
//     const QImage image = co_await painter.paint({.pins = pins, .lines = {road}, .places = places});
#include "core/async/clock.h"
#include "core/widgets/map_layers.h"

struct MapPicture {
    QList<MapPin> pins;
    QList<MapLine> lines;
    QList<GeoPoint> places; // that are in sight
    QMargins edges;         // where something else is to stand
    QSize size;
    double pixelRatio = 2;
    double mostZoom = MapCamera::mostZoom;
};

class MapPainter : public QObject {
public:
    explicit MapPainter(Scope &scope);
    ~MapPainter() override;
    Task<QImage> paint(MapPicture picture);

private:
    Task<bool> waitForTiles(QList<MapFrame::Tile> shown); // whether any is there
    const std::shared_ptr<TileSource> tiles;
    const std::shared_ptr<Clock> clock;
};

inline constexpr auto mapRights = "© OpenStreetMap contributors"; // stands on every map
