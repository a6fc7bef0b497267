#pragma once
// Shapes that stand on a page many times are painted once and copied from then on: working out their round corners and
// soft edges anew is what costs most of the time of painting a page.
#include <QPainter>

#include <functional>
#include <optional>

// Where a box lies on the device, if a copy looks there as what would be painted: on whole pixels and nowhere turned.
std::optional<QRect> pixelsOf(const QPainter &painter, const QRectF &box);

// Paints from a picture that is kept under the name. Whatever changes its look belongs into that.
void paintKept(QPainter &painter, const QRectF &box, const QString &name,
               const std::function<void(QPainter &, const QRectF &box)> &paint);

// A box of any size from the picture of a small one: its corners, and between them what can be repeated.
struct StretchedBox {
    static constexpr int middle = 64;
    QPixmap picture; // a square of two corners and a middle
    int corner = 0;  // in pixels
    QColor fill;     // between the edges
};
void paintStretched(QPainter &painter, const QRect &pixels, const StretchedBox &box);
