#include "core/widgets/map_view.h"

#include "core/platform/opener.h"
#include "core/services/tile_source.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/divider.h"
#include "core/widgets/map_picture.h"
#include "core/widgets/scroll_view.h"

#include <QApplication>
#include <QGridLayout>
#include <QMouseEvent>
#include <QNativeGestureEvent>

namespace {

constexpr int roomAround = 50;
constexpr int zoomTime = 200, throwTime = 600;
constexpr quint64 dragMemory = 100; // milliseconds
constexpr int notch = 120;          // of a wheel
constexpr double slowestThrow = 200;

constexpr auto copyright = "https://www.openstreetmap.org/copyright";

} // namespace

MapView::MapView(Scope &scope, QWidget *parent)
    : QWidget(parent), tiles(scope.read(tileSourceProvider)), controls(new QGridLayout) {
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::StrongFocus);
    setMouseTracking(true);
    setMinimumSize(240, 200);
    setAccessibleRole(this, QAccessible::Canvas);
    setAccessibleName("Map");
    setAccessibleDescription("The arrow keys move the map, plus and minus zoom, Home shows all places, Enter opens the "
                             "pin next to the middle");
    connect(tiles.get(), &TileSource::changed, this, qOverload<>(&QWidget::update));

    glide.setStartValue(0.0);
    glide.setEndValue(1.0);
    glide.setEasingCurve(QEasingCurve::OutCubic);
    connect(&glide, &QVariantAnimation::valueChanged, this,
            [this](const QVariant &progress) { look(between(start, end, progress.toDouble())); });
    connect(&glide, &QVariantAnimation::finished, this, [this] {
        look(end);
        update(); // now smoothly
    });

    auto *rights = new Button(mapRights, {.kind = ButtonKind::text,
                                          .background = QColor(255, 255, 255, 200),
                                          .foreground = QColor(0x33, 0x33, 0x33),
                                          .padding = QSize(6, 0),
                                          .radius = 0,
                                          .weight = 400,
                                          .fontSize = 11,
                                          .minimumHeight = 0});
    connect(rights, &Button::clicked, this, [&scope] { followLink(scope, QUrl(copyright)); });
    auto *whole = new QGridLayout(this);
    controls->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    whole->addLayout(controls, 0, 0);
    addControl(makeZoomButtons(), Qt::AlignRight | Qt::AlignTop);
    whole->addWidget(rights, 0, 0, Qt::AlignRight | Qt::AlignBottom);
}

MapView::~MapView() { tiles->want(this, {}); }

QWidget *MapView::makeZoomButtons() {
    const ButtonLook look{.radius = Radius::medium, .iconSize = 20};
    auto *closer = new IconButton(AppIcon::add, "Zoom in", look);
    auto *farther = new IconButton(AppIcon::remove, "Zoom out", look);
    auto *all = new IconButton(AppIcon::fullScreen, "Show all places", look);
    connect(closer, &Button::clicked, this, [this] { zoomBy(1); });
    connect(farther, &Button::clicked, this, [this] { zoomBy(-1); });
    connect(all, &Button::clicked, this, &MapView::showPins);
    auto *panel = new Card({.radius = Radius::medium, .shadows = AppStyles::shadowSubtle()});
    auto *column = new QVBoxLayout(panel);
    column->setContentsMargins(1, 1, 1, 1);
    column->addWidget(closer);
    column->addWidget(new Divider);
    column->addWidget(farther);
    column->addWidget(new Divider);
    column->addWidget(all);
    return panel;
}

void MapView::addControl(QWidget *control, Qt::Alignment corner) {
    control->setAttribute(Qt::WA_NoMousePropagation); // a click beside its buttons is none on the map
    controls->addWidget(control, 0, 0, corner);
}

void MapView::setPins(const QList<MapPin> &now) {
    pins.set(now);
    pinned.clear();
    for (const MapPin &pin : now)
        if (pin.at && isOnEarth(*pin.at)) pinned << *pin.at;
    update();
}

void MapView::setLines(const QList<MapLine> &now) {
    lines.set(now);
    update();
}

void MapView::showAll(const QList<GeoPoint> &all, double closest) {
    places = all;
    mostZoom = closest;
    places.removeIf([](const GeoPoint &place) { return !isOnEarth(place); });
    if (places.isEmpty()) return;
    glide.stop();
    look(cameraOver(places, size(), covered + roomAround, mostZoom));
}

void MapView::setCovered(const QMargins &edges) {
    if (covered == edges) return;
    covered = edges;
    if (!places.isEmpty()) showAll(places, mostZoom);
}

void MapView::reveal(const QRect &part) {
    const QRect inside = rect().adjusted(Space::s, Space::s, -Space::s, -Space::s);
    const int right = std::max(0, part.right() - inside.right()), below = std::max(0, part.bottom() - inside.bottom());
    const QPoint hidden(right ? right : std::min(0, part.left() - inside.left()),
                        below ? below : std::min(0, part.top() - inside.top()));
    if (!hidden.isNull()) glideTo(seen.moved(hidden), zoomTime);
}

QPoint MapView::pixelOf(QPointF point) const { return (frame().pixelOf(point) / devicePixelRatioF()).toPoint(); }

void MapView::look(const MapCamera &camera) {
    if (camera == seen) return;
    seen = camera;
    update();
    Q_EMIT moved();
}

void MapView::glideTo(const MapCamera &camera, int milliseconds) {
    glide.stop();
    if (motion(milliseconds) == 0) return look(camera);
    start = seen;
    end = camera;
    glide.setDuration(milliseconds);
    glide.start();
}

void MapView::steer(const MapCamera &camera, int milliseconds) {
    places.clear();
    isMoved = true;
    glideTo(camera, milliseconds);
}

void MapView::zoomBy(double levels, QPointF fixed) {
    steer(seen.zoomed(std::round(goal().zoom + levels), fixed), zoomTime);
}

void MapView::showPins() {
    if (pinned.isEmpty()) return;
    isMoved = false;
    showAll(pinned, mostZoom);
}

void MapView::throwBy(QPointF speed) {
    if (!movesAllowed() || std::hypot(speed.x(), speed.y()) < slowestThrow) return;
    glideTo(seen.moved(speed * throwTime / 1000 / 3), throwTime); // it begins with three times its mean speed
}

bool MapView::event(QEvent *event) {
    if (event->type() != QEvent::NativeGesture) return QWidget::event(event);
    const auto *gesture = static_cast<QNativeGestureEvent *>(event);
    const QPointF fixed = fromMiddle(gesture->position());
    if (gesture->gestureType() == Qt::ZoomNativeGesture)
        steer(seen.zoomed(seen.zoom + std::log2(std::max(0.1, 1 + gesture->value())), fixed), 0);
    if (gesture->gestureType() == Qt::EndNativeGesture) zoomBy(0, fixed);
    return true;
}

void MapView::paintEvent(QPaintEvent *event) {
    const MapFrame now = frame();
    QList<MapTile> wanted;
    for (const auto &each : MapFrame(goal(), size(), now.ratio).tiles()) wanted << each.tile;
    tiles->want(this, wanted);

    QPainter painter(this);
    painter.save();
    painter.scale(1 / now.ratio, 1 / now.ratio);
    painter.setRenderHint(QPainter::SmoothPixmapTransform, !isMoving());
    paintTiles(painter, now, *tiles);
    const QRectF part(QPointF(event->rect().topLeft()) * now.ratio, QSizeF(event->rect().size()) * now.ratio);
    lines.paint(painter, now);
    pins.paint(painter, now, part.toAlignedRect());
    painter.restore();
    if (hasFocus() && window()->testAttribute(Qt::WA_KeyboardFocusChange))
        paintBox(painter, rect(), {.border = AppTheme::current().selectedTab, .borderWidth = 2});
}

void MapView::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    if (!places.isEmpty()) showAll(places, mostZoom);
    Q_EMIT moved();
}

void MapView::hideEvent(QHideEvent *event) {
    QWidget::hideEvent(event);
    tiles->want(this, {});
}

void MapView::mousePressEvent(QMouseEvent *event) {
    if (event->button() != Qt::LeftButton) return;
    glide.stop();
    pressedAt = event->position();
    look(seen.zoomed(std::round(seen.zoom), fromMiddle(pressedAt))); // it may have stopped between two levels
    isPressed = true;
    drag = {{pressedAt, event->timestamp()}};
}

void MapView::mouseMoveEvent(QMouseEvent *event) {
    const QPointF pointer = event->position();
    if (!isPressed) {
        setCursor(pins.at(onScreen(pointer), frame()) ? Qt::PointingHandCursor : Qt::ArrowCursor);
        return;
    }
    if (!isDragging && (pointer - pressedAt).manhattanLength() < QApplication::startDragDistance()) return;
    isDragging = true;
    setCursor(Qt::ClosedHandCursor);
    steer(seen.moved(drag.last().pointer - pointer), 0);
    drag << Step{pointer, event->timestamp()};
    while (drag.first().time + dragMemory < event->timestamp()) drag.removeFirst();
}

void MapView::mouseReleaseEvent(QMouseEvent *event) {
    if (event->button() != Qt::LeftButton || !std::exchange(isPressed, false)) return;
    if (!std::exchange(isDragging, false)) return click(pins.at(onScreen(event->position()), frame()));
    setCursor(Qt::ArrowCursor);
    update(); // now smoothly
    const Step &first = drag.first(), &last = drag.last();
    const quint64 time = event->timestamp() - first.time;
    const bool hasRested = event->timestamp() > last.time + dragMemory / 2;
    if (time > 0 && !hasRested) throwBy((first.pointer - last.pointer) * 1000 / double(time));
}

void MapView::mouseDoubleClickEvent(QMouseEvent *event) {
    if (pins.at(onScreen(event->position()), frame())) return mousePressEvent(event);
    if (event->button() == Qt::LeftButton) zoomBy(1, fromMiddle(event->position()));
}

void MapView::click(const std::optional<MapPins::Found> &pin) {
    if (pin)
        Q_EMIT pinClicked(pin->pin, pin->point);
    else
        Q_EMIT groundClicked();
}

void MapView::wheelEvent(QWheelEvent *event) {
    if (isScrolledPast(this)) return event->ignore();
    event->accept();
    const int turn = event->angleDelta().y();
    wheel = (wheel > 0) == (turn > 0) ? wheel + turn : turn;
    const int notches = wheel / notch;
    wheel %= notch;
    if (notches) zoomBy(notches, fromMiddle(event->position()));
}

void MapView::keyPressEvent(QKeyEvent *event) {
    const auto move = [this](double right, double down) {
        steer(goal().moved({right * width() / 4, down * height() / 4}), zoomTime);
    };
    switch (event->key()) {
    case Qt::Key_Left:
        return move(-1, 0);
    case Qt::Key_Right:
        return move(1, 0);
    case Qt::Key_Up:
        return move(0, -1);
    case Qt::Key_Down:
        return move(0, 1);
    case Qt::Key_Plus:
    case Qt::Key_Equal:
        return zoomBy(1);
    case Qt::Key_Minus:
        return zoomBy(-1);
    case Qt::Key_Home:
        return showPins();
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space:
        if (const auto pin = pins.nearestTo(onScreen(QPointF(rect().center())), frame())) click(pin);
        return;
    default:
        QWidget::keyPressEvent(event);
    }
}

#include "moc_map_view.cpp"
