#include "core/widgets/picture_view.h"

#include <QGraphicsPixmapItem>
#include <QKeyEvent>
#include <QWheelEvent>

namespace {

constexpr double step = 1.25, largest = 8;

} // namespace

PictureView::PictureView(const QImage &picture, QWidget *parent) : QGraphicsView(parent) {
    auto *scene = new QGraphicsScene(this);
    scene->addPixmap(QPixmap::fromImage(picture))->setTransformationMode(Qt::SmoothTransformation);
    setScene(scene);
    setAccessibleName("Picture");
    setFrameShape(NoFrame);
    setBackgroundBrush(Qt::NoBrush);
    viewport()->setAutoFillBackground(false);
    setDragMode(ScrollHandDrag);
    setTransformationAnchor(AnchorUnderMouse);
    setRenderHint(QPainter::SmoothPixmapTransform);
}

double PictureView::scaleToFit() const {
    const QSizeF room = maximumViewportSize(), picture = sceneRect().size();
    return std::min({1.0, room.width() / picture.width(), room.height() / picture.height()});
}

void PictureView::fit() {
    isFitted = true;
    setTransform(QTransform::fromScale(scaleToFit(), scaleToFit()));
}

void PictureView::zoom(double factor) {
    const double wanted = std::min(largest, scaleNow() * factor);
    if (wanted <= scaleToFit()) return fit();
    isFitted = false;
    setTransform(QTransform::fromScale(wanted, wanted));
}

void PictureView::wheelEvent(QWheelEvent *event) {
    zoom(std::pow(step, event->angleDelta().y() / 120.0));
    event->accept();
}

void PictureView::keyPressEvent(QKeyEvent *event) {
    switch (event->key()) {
    case Qt::Key_Plus:
    case Qt::Key_Equal:
        return zoom(step);
    case Qt::Key_Minus:
        return zoom(1 / step);
    case Qt::Key_0:
        return fit();
    default:
        QGraphicsView::keyPressEvent(event);
    }
}

void PictureView::resizeEvent(QResizeEvent *event) {
    QGraphicsView::resizeEvent(event);
    if (isFitted) fit();
}
