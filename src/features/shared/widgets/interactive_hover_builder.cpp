#include "features/shared/widgets/interactive_hover_builder.h"

#include "core/theme/motion.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QEvent>
#include <QGraphicsEffect>
#include <QMouseEvent>
#include <QPainter>
#include <QVariantAnimation>

#include <cmath>

// Draws a widget moved and scaled. At rest it is switched off and costs nothing.
class MovedView : public QGraphicsEffect {
public:
    MovedView(QObject *parent, QEasingCurve::Type easing) : QGraphicsEffect(parent) {
        setEnabled(false);
        connect(&way, &QVariantAnimation::valueChanged, this,
                [this](const QVariant &part) { moveBy(part.toDouble()); });
        way.setStartValue(0.0);
        way.setEndValue(1.0);
        way.setEasingCurve(easing);
    }
    void moveTo(double newLift, double newScale, int duration) {
        way.stop();
        from = {lift, scale};
        to = {newLift, newScale};
        way.setDuration(motion(duration));
        way.start();
        if (way.duration() == 0) moveBy(1); // an animation without duration announces nothing the second time
    }
    QRectF boundingRectFor(const QRectF &source) const override { return source.adjusted(-4, -4, 4, 4); }

protected:
    void draw(QPainter *painter) override {
        QPoint offset;
        const QPixmap picture = sourcePixmap(Qt::LogicalCoordinates, &offset, NoPad);
        const QPointF middle = offset + QRectF(QPointF(), picture.deviceIndependentSize()).center();
        painter->save();
        painter->setRenderHint(QPainter::SmoothPixmapTransform, scale != 1);
        painter->translate(middle + QPointF(0, lift));
        painter->scale(scale, scale);
        painter->drawPixmap(offset - middle, picture);
        painter->restore();
    }

private:
    void moveBy(double part) {
        lift = std::lerp(from.x(), to.x(), part);
        scale = std::lerp(from.y(), to.y(), part);
        setEnabled(lift != 0 || scale != 1);
        update();
    }

    QVariantAnimation way;
    QPointF from{0, 1}, to{0, 1}; // lift and scale
    double lift = 0, scale = 1;
};

InteractiveHoverBuilder::InteractiveHoverBuilder(QWidget *view, React react, HoverMove move)
    : QObject(view), react(std::move(react)), move(move), effect(new MovedView(view, move.easing)) {
    view->setGraphicsEffect(effect);
    view->installEventFilter(this);
    for (auto *area : view->findChildren<AppTapArea *>())
        area->installEventFilter(this); // they keep presses to themselves
}

void InteractiveHoverBuilder::set(bool nowHovered, bool nowPressed) {
    if (nowHovered == hovered && nowPressed == pressed) return;
    hovered = nowHovered;
    pressed = nowPressed;
    if (react) react(hovered, pressed);
    const double scale = pressed ? move.pressedScale : hovered ? move.hoveredScale : 1;
    effect->moveTo(hovered && !pressed ? move.lift : 0, scale, move.duration);
}

bool InteractiveHoverBuilder::eventFilter(QObject *object, QEvent *event) {
    switch (event->type()) {
    case QEvent::Enter:
        if (object == parent()) set(true, pressed);
        break;
    case QEvent::Leave:
        if (object == parent()) set(false, false);
        break;
    case QEvent::MouseButtonPress:
        set(hovered, true);
        break;
    case QEvent::MouseMove: { // while a button is held the pointer leaves without a word
        const auto *view = static_cast<const QWidget *>(parent());
        const QPoint place = view->mapFromGlobal(static_cast<QMouseEvent *>(event)->globalPosition().toPoint());
        if (pressed && !view->rect().contains(place)) set(false, false);
        break;
    }
    case QEvent::MouseButtonRelease:
        set(hovered, false);
        break;
    default:
        break;
    }
    return false;
}

#include "moc_interactive_hover_builder.cpp"
