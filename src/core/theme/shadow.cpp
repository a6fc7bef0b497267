#include "core/theme/shadow.h"

#include "core/theme/kept_pictures.h"

namespace {

constexpr double sigmaOfBlur = 0.577; // of a Gaussian blur, as a part of the blur radius

double reachOf(const BoxShadow &shadow) { return std::ceil(2.5 * sigmaOfBlur * shadow.blurRadius); }

// Three box blurs are as good as a Gaussian one to the eye; its sigma is about their radius.
void blurRows(QImage &image, int radius) {
    if (radius < 1) return;
    QList<int> sums(image.width() + 1);
    for (int y = 0; y < image.height(); ++y) {
        uchar *row = image.scanLine(y);
        for (int pass = 0; pass < 3; ++pass) {
            for (int x = 0; x < image.width(); ++x) sums[x + 1] = sums[x] + row[x];
            for (int x = 0; x < image.width(); ++x) {
                const int from = std::max(0, x - radius), to = std::min(image.width(), x + radius + 1);
                row[x] = uchar((sums[to] - sums[from]) / (2 * radius + 1));
            }
        }
    }
}

QImage blurred(QImage image, int radius) {
    blurRows(image, radius);
    image = image.transformed(QTransform().rotate(90));
    blurRows(image, radius);
    return image;
}

// The shadow of a small box with such corners.
StretchedBox makePatch(double corner, double reach, const BoxShadow &shadow, double ratio) {
    const int end = int(std::ceil(corner * ratio)), side = 2 * end + StretchedBox::middle;
    QImage shape(side, side, QImage::Format_Alpha8);
    shape.fill(Qt::transparent);
    QPainter painter(&shape);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::black);
    const double radius = corner - 2 * reach, inset = reach * ratio;
    painter.drawRoundedRect(QRectF(inset, inset, side - 2 * inset, side - 2 * inset), radius * ratio, radius * ratio);
    painter.end();

    const QImage soft = blurred(std::move(shape), int(std::round(shadow.blurRadius * ratio * sigmaOfBlur)));
    QImage patch(side, side, QImage::Format_ARGB32_Premultiplied);
    patch.fill(shadow.color);
    QPainter mask(&patch);
    mask.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    mask.drawImage(0, 0, soft);
    mask.end();
    return {QPixmap::fromImage(patch), end, patch.pixelColor(side / 2, side / 2)};
}

// At 125% a shadow seldom ends on a whole pixel, and lines of the ground would show between its pieces. Nobody sees
// that its soft edge lies half a pixel off.
QRectF onWholePixels(const QPainter &painter, const QRectF &rect) {
    const QTransform &way = painter.deviceTransform();
    return way.type() > QTransform::TxScale ? rect : way.inverted().mapRect(QRectF(way.mapRect(rect).toRect()));
}

} // namespace

QRectF shadowBounds(const QRectF &box, const BoxShadow &shadow) {
    const double reach = reachOf(shadow);
    return box.translated(shadow.offset).adjusted(-reach, -reach, reach, reach);
}

void paintShadow(QPainter &painter, const QRectF &box, double radius, const BoxShadow &shadow) {
    const double ratio = painter.device()->devicePixelRatioF(), reach = reachOf(shadow);
    // Inside the box the blur reaches as far as outside, so that the corner piece covers both.
    const double corner = 2 * reach + radius;
    const QRectF outer = onWholePixels(painter, shadowBounds(box, shadow));
    using Key = std::tuple<QRgb, double, double, double>;
    static std::map<Key, StretchedBox> patches;
    StretchedBox &patch = patches[{shadow.color.rgba(), shadow.blurRadius, radius, ratio}];
    if (patch.picture.isNull()) patch = makePatch(corner, reach, shadow, ratio);
    if (const auto pixels = pixelsOf(painter, outer)) return paintStretched(painter, *pixels, patch);

    const double cornerX = std::min(corner, outer.width() / 2), cornerY = std::min(corner, outer.height() / 2);
    const double side = patch.picture.width();
    const std::array<double, 4> toX{outer.left(), outer.left() + cornerX, outer.right() - cornerX, outer.right()};
    const std::array<double, 4> toY{outer.top(), outer.top() + cornerY, outer.bottom() - cornerY, outer.bottom()};
    const std::array<double, 4> fromX{0, cornerX * ratio, side - cornerX * ratio, side};
    const std::array<double, 4> fromY{0, cornerY * ratio, side - cornerY * ratio, side};
    for (size_t i = 0; i < 3; ++i)
        for (size_t j = 0; j < 3; ++j) {
            const QRectF to(QPointF(toX[i], toY[j]), QPointF(toX[i + 1], toY[j + 1]));
            const QRectF from(QPointF(fromX[i], fromY[j]), QPointF(fromX[i + 1], fromY[j + 1]));
            if (!to.isEmpty() && !from.isEmpty()) painter.drawPixmap(to, patch.picture, from);
        }
}
