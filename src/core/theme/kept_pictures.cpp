#include "core/theme/kept_pictures.h"

#include <QCoreApplication>
#include <QPaintEngine>
#include <QPixmapCache>
#include <QThread>

namespace {

// Qt fills more than 95 rows of a colour that shines through with several threads. Waking them takes longer than that.
constexpr int rowsOfOneThread = 64;

struct Piece {
    int at, from, length; // on the device, in the picture
};

// Of one direction: the corner, the middle as often as it is needed where something is painted, the other corner.
struct Pieces {
    QList<Piece> all;
    int middleFrom, middleTo;
};

Pieces piecesOf(int start, int length, const StretchedBox &box, int seenFrom, int seenTo) {
    const int first = std::min(box.corner, (length + 1) / 2), last = std::min(box.corner, length - first);
    const int from = start + first, to = start + length - last;
    Pieces pieces{{}, std::max(from, seenFrom), std::min(to, seenTo)};
    const auto add = [&](Piece piece) {
        if (piece.length > 0 && piece.at < seenTo && piece.at + piece.length > seenFrom) pieces.all << piece;
    };
    add({start, 0, first});
    for (int at = pieces.middleFrom; at < pieces.middleTo; at += StretchedBox::middle)
        add({at, box.corner, std::min(StretchedBox::middle, pieces.middleTo - at)});
    add({to, 2 * box.corner + StretchedBox::middle - last, last});
    return pieces;
}

QRect seenBy(const QPainter &painter, const QRect &pixels) {
    const QRegion clip = painter.paintEngine()->systemClip();
    return clip.isEmpty() ? pixels : pixels & clip.boundingRect();
}

} // namespace

std::optional<QRect> pixelsOf(const QPainter &painter, const QRectF &box) {
    const QPaintEngine *engine = painter.paintEngine();
    const QTransform &way = painter.deviceTransform();
    const double ratio = painter.device()->devicePixelRatioF();
    if (!engine || engine->type() != QPaintEngine::Raster || way.type() > QTransform::TxScale || way.m11() != ratio ||
        way.m22() != ratio || painter.opacity() != 1 ||
        painter.compositionMode() != QPainter::CompositionMode_SourceOver ||
        QThread::currentThread() != QCoreApplication::instance()->thread())
        return {};
    const QRectF exact = way.mapRect(box);
    const QRect pixels = exact.toRect();
    const auto isNear = [](double a, double b) { return std::abs(a - b) < 0.01; };
    const bool isWhole = isNear(exact.left(), pixels.left()) && isNear(exact.top(), pixels.top()) &&
                         isNear(exact.width(), pixels.width()) && isNear(exact.height(), pixels.height());
    return isWhole && !pixels.isEmpty() ? std::optional(pixels) : std::nullopt;
}

void paintKept(QPainter &painter, const QRectF &box, const QString &name,
               const std::function<void(QPainter &, const QRectF &)> &paint) {
    const auto pixels = pixelsOf(painter, box);
    if (!pixels) return paint(painter, box);
    const double ratio = painter.device()->devicePixelRatioF();
    const QString key = QString("%1 %2x%3 %4").arg(name).arg(pixels->width()).arg(pixels->height()).arg(ratio);
    QPixmap picture;
    if (!QPixmapCache::find(key, &picture)) {
        picture = QPixmap(pixels->size());
        picture.setDevicePixelRatio(ratio);
        picture.fill(Qt::transparent);
        QPainter first(&picture);
        paint(first, {QPointF(), box.size()});
        first.end();
        QPixmapCache::insert(key, picture);
    }
    painter.drawPixmap(box, picture, QRectF(QPointF(), pixels->size()));
}

void paintStretched(QPainter &painter, const QRect &pixels, const StretchedBox &box) {
    const QRect seen = seenBy(painter, pixels);
    if (seen.isEmpty()) return;
    const Pieces columns = piecesOf(pixels.left(), pixels.width(), box, seen.left(), seen.right() + 1);
    const Pieces rows = piecesOf(pixels.top(), pixels.height(), box, seen.top(), seen.bottom() + 1);
    const QTransform &way = painter.deviceTransform();
    const auto place = [&way](int x, int y, int width, int height) {
        return QRectF((x - way.dx()) / way.m11(), (y - way.dy()) / way.m22(), width / way.m11(), height / way.m22());
    };
    const auto isMiddle = [&box](const Piece &piece) { return piece.from == box.corner; };
    for (const Piece &row : rows.all)
        for (const Piece &column : columns.all)
            if (!isMiddle(row) || !isMiddle(column))
                painter.drawPixmap(place(column.at, row.at, column.length, row.length), box.picture,
                                   QRectF(column.from, row.from, column.length, row.length));

    const int width = columns.middleTo - columns.middleFrom;
    if (width <= 0 || box.fill.alpha() == 0) return;
    const bool wasSmooth = painter.testRenderHint(QPainter::Antialiasing);
    painter.setRenderHint(QPainter::Antialiasing, false);
    const int most = box.fill.alpha() == 255 ? INT_MAX : rowsOfOneThread;
    for (int y = rows.middleFrom; y < rows.middleTo;) {
        const int height = std::min(most, rows.middleTo - y);
        painter.fillRect(place(columns.middleFrom, y, width, height), box.fill);
        y += height;
    }
    painter.setRenderHint(QPainter::Antialiasing, wasSmooth);
}
