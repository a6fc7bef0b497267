#include "features/settings/presentation/signature_pad.h"

#include "core/theme/paint.h"

#include <QMouseEvent>
#include <QPainterPath>

namespace {

constexpr double penWidth = 3;

// Rounds the corners between the points that the mouse has told.
QPainterPath pathOf(const QPolygonF &points) {
    QPainterPath path(points.first());
    if (points.size() == 1) path.lineTo(points.first() + QPointF(0.01, 0)); // a dot
    for (int i = 1; i + 1 < points.size(); ++i) path.quadTo(points[i], (points[i] + points[i + 1]) / 2);
    if (points.size() > 1) path.lineTo(points.last());
    return path;
}

void paintStrokes(QPainter &painter, const QList<QPolygonF> &strokes) {
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(Qt::black, penWidth, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    for (const QPolygonF &stroke : strokes) painter.drawPath(pathOf(stroke));
}

} // namespace

SignaturePad::SignaturePad(QWidget *parent) : QWidget(parent) {
    setFixedHeight(300);
    setCursor(Qt::CrossCursor);
    setAccessibleName("Signature");
}

void SignaturePad::clear() {
    strokes.clear();
    update();
    Q_EMIT changed();
}

QImage SignaturePad::picture() const {
    if (isEmpty()) return {};
    QRectF box;
    for (const QPolygonF &stroke : strokes) box |= stroke.boundingRect().adjusted(0, 0, 0.01, 0.01); // of a dot, too
    const QRect whole = box.adjusted(-penWidth, -penWidth, penWidth, penWidth).toAlignedRect();
    QImage image(whole.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.translate(-whole.topLeft());
    paintStrokes(painter, strokes);
    return image;
}

void SignaturePad::mousePressEvent(QMouseEvent *event) {
    if (event->button() != Qt::LeftButton) return;
    strokes.append(QPolygonF({event->position()}));
    update();
    Q_EMIT changed();
}

void SignaturePad::mouseMoveEvent(QMouseEvent *event) {
    if (!(event->buttons() & Qt::LeftButton) || strokes.isEmpty()) return;
    const QRectF sheet = rect();
    const QPointF point = event->position();
    strokes.last() << QPointF(std::clamp(point.x(), sheet.left(), sheet.right()),
                              std::clamp(point.y(), sheet.top(), sheet.bottom()));
    update();
}

void SignaturePad::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintBox(painter, rect(), {.fill = Qt::white, .border = AppTheme::current().divider, .radius = 8});
    paintStrokes(painter, strokes);
}

#include "moc_signature_pad.cpp"
