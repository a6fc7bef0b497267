#include "core/widgets/map_layers.h"

#include "core/services/tile_source.h"
#include "core/theme/icons.h"

#include <QPainter>

#include <ranges>

namespace {

constexpr QColor ground(0xE0, 0xE0, 0xE0);
constexpr double pinSide = 42, pinInside = 38;
constexpr QRectF seenOfPin(8, 3, 26, MapPins::height); // in the icon's box
constexpr QPointF pinFoot(13, 35);                     // in that
constexpr int closestPins = 10;
constexpr size_t mostPictures = 1000;

QPoint whole(QPointF pixel) { return {int(std::lround(pixel.x())), int(std::lround(pixel.y()))}; }

bool paintFromParent(QPainter &painter, const MapFrame::Tile &missing, const TileSource &tiles) {
    QRectF part(0, 0, 1, 1); // of the larger tile
    for (MapTile larger = missing.tile; larger.zoom > 0;) {
        part = {(part.topLeft() + QPointF(larger.column % 2, larger.row % 2)) / 2, part.size() / 2};
        larger = {larger.zoom - 1, larger.column / 2, larger.row / 2};
        const QImage *picture = tiles.known(larger);
        if (!picture) continue;
        const QTransform toPixels = QTransform::fromScale(picture->width(), picture->height());
        painter.drawImage(missing.box, *picture, toPixels.mapRect(part));
        return true;
    }
    return false;
}

void paintFromChildren(QPainter &painter, const MapFrame::Tile &missing, const TileSource &tiles) {
    const auto &[tile, box] = missing;
    const QPoint middle = box.center();
    for (int right : {0, 1})
        for (int below : {0, 1}) {
            const QImage *picture = tiles.known({tile.zoom + 1, 2 * tile.column + right, 2 * tile.row + below});
            const QPoint from(right ? middle.x() + 1 : box.left(), below ? middle.y() + 1 : box.top());
            const QPoint to(right ? box.right() : middle.x(), below ? box.bottom() : middle.y());
            if (picture) painter.drawImage(QRect(from, to), *picture);
        }
}

// Small squares that hold one pin each. They belong to the map, not to the view: no pin comes or goes while the map is
// dragged.
class PinSquares {
public:
    explicit PinSquares(const MapFrame &frame)
        : side(int(std::lround(closestPins * frame.ratio))),
          room(int(std::ceil(MapPins::height * frame.ratio))),
          offset(room + within(frame.corner.x()), room + within(frame.corner.y())),
          columns((frame.size.width() + 2 * room) / side + 2),
          taken(size_t(columns) * size_t((frame.size.height() + 2 * room) / side + 2)) {}

    bool take(QPoint foot) {
        const QPoint place = foot + offset;
        auto isTaken = taken[size_t(place.y() / side) * size_t(columns) + size_t(place.x() / side)];
        if (isTaken) return false;
        isTaken = true;
        return true;
    }

private:
    int within(double position) const { return int(std::fmod(std::fmod(position, side) + side, side)); }

    const int side, room; // for the pins whose foot lies outside the view
    const QPoint offset;
    const int columns;
    std::vector<bool> taken;
};

} // namespace

void paintTiles(QPainter &painter, const MapFrame &frame, const TileSource &tiles) {
    for (const MapFrame::Tile &each : frame.tiles()) {
        if (const QImage *picture = tiles.known(each.tile)) {
            painter.drawImage(each.box, *picture);
            continue;
        }
        if (paintFromParent(painter, each, tiles)) continue;
        painter.fillRect(each.box, ground);
        paintFromChildren(painter, each, tiles);
    }
    const int north = int(-frame.corner.y()), south = int(std::lround(frame.world - frame.corner.y()));
    if (north > 0) painter.fillRect(0, 0, frame.size.width(), north, ground);
    if (south < frame.size.height())
        painter.fillRect(0, south, frame.size.width(), frame.size.height() - south, ground);
}

void MapPins::set(const QList<MapPin> &pins) {
    spots.clear();
    for (int pin = 0; pin < int(pins.size()); ++pin)
        if (const auto &at = pins[pin].at; at && isOnEarth(*at))
            spots.push_back({projected(*at), pins[pin].color.rgba(), pin});
    arranged.reset();
}

const QImage &MapPins::pictureIn(QRgb color) {
    QImage &picture = pictures[color];
    if (!picture.isNull()) return picture;
    const int side = int(std::lround(pinSide * ratio));
    picture = QImage(side, side, QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.scale(ratio, ratio);
    const double rim = (pinSide - pinInside) / 2;
    paintIcon(painter, AppIcon::place, QRectF(0, 0, pinSide, pinSide), Qt::black);
    paintIcon(painter, AppIcon::place, QRectF(rim, rim, pinInside, pinInside), QColor::fromRgba(color));
    painter.end();
    picture = picture.copy(QRect(whole(seenOfPin.topLeft() * ratio), whole(seenOfPin.bottomRight() * ratio)));
    return picture;
}

void MapPins::arrange(const MapFrame &frame) {
    if (arranged == frame) return;
    shown.clear();
    arranged = frame;
    if (std::exchange(ratio, frame.ratio) != frame.ratio || pictures.size() > mostPictures) pictures.clear();
    PinSquares squares(frame);
    const double above = height * frame.ratio, reach = pinFoot.x() * frame.ratio;
    for (const Spot &spot : spots | std::views::reverse) {
        const QPointF pixel = frame.pixelOf(spot.point);
        if (pixel.y() < 0 || pixel.y() > frame.size.height() + above) continue;
        for (double copy = std::ceil((-reach - pixel.x()) / frame.world);; ++copy) {
            const double x = pixel.x() + copy * frame.world;
            if (x > frame.size.width() + reach) break;
            const QPoint foot = whole({x, pixel.y()});
            if (squares.take(foot))
                shown.push_back({{spot.pin, spot.point + QPointF(copy, 0)}, foot, &pictureIn(spot.color)});
        }
    }
}

void MapPins::paint(QPainter &painter, const MapFrame &frame, const QRect &part) {
    arrange(frame);
    const QPoint corner = whole(pinFoot * frame.ratio);
    for (const Shown &each : shown | std::views::reverse) {
        const QPoint at = each.foot - corner;
        if (part.intersects(QRect(at, each.picture->size()))) painter.drawImage(at, *each.picture);
    }
}

std::optional<MapPins::Found> MapPins::at(QPoint pixel, const MapFrame &frame) {
    arrange(frame);
    const QPoint corner = whole(pinFoot * frame.ratio);
    for (const Shown &each : shown)
        if (QRect(each.foot - corner, each.picture->size()).contains(pixel)) return each.found;
    return {};
}

std::optional<MapPins::Found> MapPins::nearestTo(QPoint pixel, const MapFrame &frame) {
    arrange(frame);
    const auto distance = [pixel](const Shown &each) { return (each.foot - pixel).manhattanLength(); };
    const auto nearest = std::ranges::min_element(shown, {}, distance);
    return nearest == shown.end() ? std::nullopt : std::optional(nearest->found);
}
