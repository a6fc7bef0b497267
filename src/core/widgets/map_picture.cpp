#include "core/widgets/map_picture.h"

#include "core/services/tile_source.h"
#include "core/theme/paint.h"

using namespace std::chrono_literals;

namespace {

constexpr std::chrono::milliseconds patience = 6s, step = 200ms;
constexpr int roomAround = 50;

void paintRights(QPainter &painter, const QSize &size) {
    const TextStyle style{.size = 10, .color = QColor(0x33, 0x33, 0x33)};
    const double width = QFontMetricsF(style.font()).horizontalAdvance(mapRights) + 12, height = scaled(16);
    const QRectF box(size.width() - width, size.height() - height, width, height);
    painter.fillRect(box, QColor(255, 255, 255, 200));
    paintText(painter, box, mapRights, style);
}

} // namespace

MapPainter::MapPainter(Scope &scope) : tiles(scope.read(tileSourceProvider)), clock(scope.read(clockProvider)) {}
MapPainter::~MapPainter() { tiles->want(this, {}); }

Task<bool> MapPainter::waitForTiles(QList<MapFrame::Tile> shown) {
    QList<MapTile> wanted;
    for (const auto &each : std::as_const(shown)) wanted << each.tile;
    tiles->want(this, wanted);
    const auto isThere = [this](const MapTile &tile) { return tiles->known(tile) != nullptr; };
    const auto isDone = [&](const MapTile &tile) { return isThere(tile) || tiles->hasFailed(tile); };
    for (auto waited = 0ms; waited < patience && !std::ranges::all_of(wanted, isDone); waited += step)
        co_await clock->delay(step);
    co_return std::ranges::any_of(wanted, isThere);
}

Task<QImage> MapPainter::paint(MapPicture picture) {
    const MapCamera camera = cameraOver(picture.places, picture.size, picture.edges + roomAround, picture.mostZoom);
    const MapFrame frame(camera, picture.size, picture.pixelRatio);
    if (!co_await waitForTiles(frame.tiles())) {
        tiles->want(this, {});
        co_return QImage();
    }

    QImage image(frame.size, QImage::Format_RGB32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    paintTiles(painter, frame, *tiles);
    MapLines lines;
    lines.set(picture.lines);
    lines.paint(painter, frame);
    MapPins pins;
    pins.set(picture.pins);
    pins.paint(painter, frame, image.rect());
    painter.scale(frame.ratio, frame.ratio);
    paintRights(painter, picture.size);
    painter.end();
    tiles->want(this, {});
    co_return image;
}
