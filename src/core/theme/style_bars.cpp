#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/theme/style_parts.h"

void paintScrollBar(const QStyleOptionSlider &option, QPainter &painter, QRect slider, bool isMovedByKeys) {
    if (option.minimum == option.maximum) return;
    const bool reached = option.state & QStyle::State_MouseOver || option.state & QStyle::State_Sunken;
    const bool held = option.activeSubControls & QStyle::SC_ScrollBarSlider && option.state & QStyle::State_Sunken;
    const double thickness = reached ? 8 : 6;
    QRectF thumb = slider;
    if (option.orientation == Qt::Vertical)
        thumb = {slider.right() - 1 - thickness, slider.top() + 2.0, thickness, slider.height() - 4.0};
    else
        thumb = {slider.left() + 2.0, slider.bottom() - 1 - thickness, slider.width() - 4.0, thickness};
    const QColor resting = withOpacity(AppTheme::getMutedColor(), held ? 0.9 : reached ? 0.7 : 0.5);
    paintBox(painter, thumb,
             {.fill = isMovedByKeys ? AppTheme::current().selectedTab : resting, .radius = thickness / 2});
}

void paintSlider(const QStyleOptionSlider &option, QPainter &painter, QRect groove, QRect handle) {
    const AppTheme &theme = AppTheme::current();
    const bool enabled = option.state & QStyle::State_Enabled, upright = option.orientation == Qt::Vertical;
    const QColor color = enabled ? theme.primary : theme.disabled;
    const QPointF grip = QRectF(handle).center();
    QRectF track = upright ? QRectF(groove.center().x() - 1.5, groove.top(), 4, groove.height())
                           : QRectF(groove.left(), groove.center().y() - 1.5, groove.width(), 4);
    paintBox(painter, track, {.fill = withOpacity(color, 0.25), .radius = 2});
    if (upright)
        track.setTop(grip.y());
    else
        track.setRight(grip.x());
    paintBox(painter, track, {.fill = color, .radius = 2});
    const bool held = option.state & QStyle::State_Sunken, hovered = option.state & QStyle::State_MouseOver;
    const auto disc = [&](double side, QColor fill) {
        paintBox(painter, {grip.x() - side / 2, grip.y() - side / 2, side, side}, {.fill = fill, .radius = side / 2});
    };
    if (enabled && (held || hovered)) disc(24, withOpacity(theme.primary, held ? 0.24 : 0.14));
    disc(16, color);
}

void paintProgress(const QStyleOptionProgressBar &option, QPainter &painter, const QWidget *widget) {
    const AppTheme &theme = AppTheme::current();
    const double thickness = std::min(option.rect.height(), 6), radius = thickness / 2;
    const QRectF box(option.rect.left(), option.rect.top() + (option.rect.height() - thickness) / 2,
                     option.rect.width(), thickness);
    paintBox(painter, box, {.fill = withOpacity(theme.primary, 0.2), .radius = radius});
    QRectF done = box;
    if (option.minimum == option.maximum) { // nobody knows how long it takes
        done.setLeft(box.left() + box.width() * (turningPhase(widget) * 1.4 - 0.4));
        done.setWidth(box.width() * 0.4);
    } else {
        const double part = double(option.progress - option.minimum) / (option.maximum - option.minimum);
        done.setWidth(box.width() * std::clamp(part, 0.0, 1.0));
    }
    paintBox(painter, done & box, {.fill = theme.primary, .radius = radius});
}
