#include "core/widgets/map_layers.h"

#include "core/services/tile_source.h"
#include "core/theme/icons.h"
#include "core/theme/paint.h"

#include <QPainter>

#include <ranges>

namespace {

constexpr QColor ground(0xE0, 0xE0, 0xE0);
constexpr double pinSide = 42, pinInside = 38;
constexpr QRectF seenOfPin(8, 3, 26, MapPins::height); // in the icon's box
constexpr QPointF pinFoot(13, 35);                     // in that
constexpr QRectF holeOfPin(pinSide / 2 - 5, pinSide * 0.375 - 5, 10, 10);
constexpr int closestPins = 10;
constexpr size_t mostPictures = 1000;
constexpr int widestLabel = 150, labelHeight = 20, besideLabel = 7;
constexpr double leastStep = 1.5; // in pixels, between two points of a line
constexpr double edgeOfLine = 1.5;
constexpr int pointsAtOnce = 12; // a long line that crosses itself takes the painter ten times as long in one piece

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

// ---- lines ----

void MapLines::set(const QList<MapLine> &lines) {
    ways.clear();
    for (const MapLine &line : lines) {
        ways << Way{.color = line.color, .width = line.width};
        for (const GeoPoint &point : line.points)
            if (isOnEarth(point)) ways.last().points << projected(point);
    }
    simpleFor = 0;
}

// It is done once for each zoom on which a map can rest.
void MapLines::simplify(const MapFrame &frame) {
    const double world = tileSide * frame.ratio * std::exp2(frame.tileZoom);
    if (std::exchange(simpleFor, world) == world) return;
    const double least = std::pow(leastStep * frame.ratio / world, 2);
    simple = ways;
    for (Way &way : simple) {
        const auto points = std::exchange(way.points, {});
        for (const QPointF &point : points) {
            const QPointF step = way.points.isEmpty() ? QPointF(1, 1) : point - way.points.last();
            if (QPointF::dotProduct(step, step) >= least) way.points << point;
        }
        if (points.size() > 1 && way.points.last() != points.last()) way.points << points.last();
    }
}

void MapLines::paint(QPainter &painter, const MapFrame &frame) {
    if (ways.isEmpty()) return;
    simplify(frame);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    for (const Way &way : std::as_const(simple)) {
        const double reach = (way.width / 2 + edgeOfLine) * frame.ratio;
        const QRectF sight = QRectF(QPointF(), frame.size).adjusted(-reach, -reach, reach, reach);
        QList<QPolygonF> parts;
        for (double copy = std::floor(frame.corner.x() / frame.world);
             copy * frame.world < frame.corner.x() + sight.width(); ++copy) {
            bool isInSight = false;
            for (qsizetype i = 1; i < way.points.size(); ++i) {
                const QPointF from = frame.pixelOf(way.points[i - 1] + QPointF(copy, 0)),
                              to = frame.pixelOf(way.points[i] + QPointF(copy, 0));
                const bool wasInSight = isInSight;
                isInSight = std::max(from.x(), to.x()) >= sight.left() && std::min(from.x(), to.x()) <= sight.right() &&
                            std::max(from.y(), to.y()) >= sight.top() && std::min(from.y(), to.y()) <= sight.bottom();
                if (!isInSight) continue;
                if (!wasInSight || parts.last().size() == pointsAtOnce) parts << QPolygonF{from};
                parts.last() << to;
            }
        }
        const auto draw = [&](const QColor &color, double width) {
            painter.setPen(QPen(color, width * frame.ratio, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            for (const QPolygonF &part : std::as_const(parts)) painter.drawPolyline(part);
        };
        if (way.color.alpha() == 255) draw(Qt::white, way.width + 2 * edgeOfLine); // so that it stands out from roads
        draw(way.color, way.width);
    }
    painter.restore();
}

// ---- pins ----

void MapPins::set(const QList<MapPin> &pins) {
    spots.clear();
    labels.clear();
    for (int pin = 0; pin < int(pins.size()); ++pin) {
        const auto &at = pins[pin].at;
        if (!at || !isOnEarth(*at)) continue;
        spots.push_back({projected(*at), pins[pin].color.rgba(), pin});
        if (!pins[pin].label.isEmpty()) labels.insert(pin, pins[pin].label);
    }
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
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::white);
    painter.drawEllipse(holeOfPin); // no road is seen through it
    paintIcon(painter, AppIcon::place, QRectF(0, 0, pinSide, pinSide), Qt::black);
    paintIcon(painter, AppIcon::place, QRectF(rim, rim, pinInside, pinInside), QColor::fromRgba(color));
    painter.end();
    picture = picture.copy(QRect(whole(seenOfPin.topLeft() * ratio), whole(seenOfPin.bottomRight() * ratio)));
    return picture;
}

const QImage &MapPins::pictureOf(const QString &label) {
    QImage &picture = labelPictures[label];
    if (!picture.isNull()) return picture;
    const TextStyle style{.size = 11, .weight = 700, .color = QColor(0x1F, 0x29, 0x37)};
    const double text = QFontMetricsF(style.font()).horizontalAdvance(label) + 1;
    const QSizeF size(std::min<double>(widestLabel, text + 2 * besideLabel), scaled(labelHeight));
    picture = QImage((size * ratio).toSize(), QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.scale(ratio, ratio);
    const QRectF box(QPointF(), size);
    paintBox(painter, box, {.fill = Qt::white, .border = QColor(0, 0, 0, 60), .radius = 5});
    paintText(painter, box.adjusted(besideLabel, 0, -besideLabel, 0), label, style);
    return picture;
}

QRect MapPins::boxOf(const Shown &each) const { return {each.foot - whole(pinFoot * ratio), each.picture->size()}; }

// A label hides neither another one nor a pin, and the map's edge doesn't cut it while its pin is in sight.
void MapPins::placeLabels() {
    if (labels.isEmpty()) return;
    QList<QRect> taken;
    for (const Shown &each : shown) taken << boxOf(each);
    const int distance = int(std::lround(2 * ratio));
    for (Shown &each : shown) {
        const QString label = labels.value(each.found.pin);
        if (label.isEmpty()) continue;
        const QImage &picture = pictureOf(label);
        const QRect pin = boxOf(each);
        const int middle = each.foot.x() - picture.width() / 2, last = arranged->size.width() - picture.width();
        const bool isInSight = last >= 0 && each.foot.x() >= 0 && each.foot.x() <= arranged->size.width();
        const QRect box(
            QPoint(isInSight ? std::clamp(middle, 0, last) : middle, pin.top() - distance - picture.height()),
            picture.size());
        if (std::ranges::any_of(taken, [&box](const QRect &other) { return other.intersects(box); })) continue;
        taken << box;
        each.label = &picture;
        each.labelBox = box;
    }
}

void MapPins::arrange(const MapFrame &frame) {
    if (arranged == frame) return;
    shown.clear();
    arranged = frame;
    if (std::exchange(ratio, frame.ratio) != frame.ratio || pictures.size() > mostPictures ||
        labelPictures.size() > mostPictures) {
        pictures.clear();
        labelPictures.clear();
    }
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
    placeLabels();
}

void MapPins::paint(QPainter &painter, const MapFrame &frame, const QRect &part) {
    arrange(frame);
    for (const Shown &each : shown | std::views::reverse) {
        const QRect box = boxOf(each);
        if (part.intersects(box)) painter.drawImage(box.topLeft(), *each.picture);
        if (each.label && part.intersects(each.labelBox)) painter.drawImage(each.labelBox.topLeft(), *each.label);
    }
}

std::optional<MapPins::Found> MapPins::at(QPoint pixel, const MapFrame &frame) {
    arrange(frame);
    for (const Shown &each : shown)
        if (boxOf(each).contains(pixel) || each.labelBox.contains(pixel)) return each.found;
    return {};
}

std::optional<MapPins::Found> MapPins::nearestTo(QPoint pixel, const MapFrame &frame) {
    arrange(frame);
    const auto distance = [pixel](const Shown &each) { return (each.foot - pixel).manhattanLength(); };
    const auto nearest = std::ranges::min_element(shown, {}, distance);
    return nearest == shown.end() ? std::nullopt : std::optional(nearest->found);
}
