#include "core/theme/app_style.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/theme/style_parts.h"
#include "core/theme/text_width.h"
#include "core/widgets/button.h"

#include <QFocusFrame>
#include <QToolButton>

namespace {

ButtonLook lookOf(const QStyleOptionButton &option, const QWidget *widget) {
    if (const auto *button = qobject_cast<const Button *>(widget)) return button->look();
    if (option.features & QStyleOptionButton::DefaultButton) return {.kind = ButtonKind::elevated};
    return {.kind = option.features & QStyleOptionButton::Flat ? ButtonKind::text : ButtonKind::outlined};
}

// Segments share one outline.
Qt::Edges openEdges(const QWidget *segment) {
    const QWidget *row = segment ? segment->parentWidget() : nullptr;
    if (!row) return {};
    Qt::Edges open;
    if (segment->x() > row->contentsRect().left()) open |= Qt::LeftEdge;
    if (segment->geometry().right() < row->contentsRect().right()) open |= Qt::RightEdge;
    return open;
}

QString plainText(QString text) {
    static const QRegularExpression mark("&(?!&)"); // of the letter that is underlined
    return text.contains('&') ? text.remove(mark) : text;
}

// What stands in a button, and the room that each piece takes in a row.
struct Content {
    QString text;
    double textWidth = 0, icon = 0, trailing = 0;
    double gap() const { return icon > 0 && !text.isEmpty() ? Space::s : 0; }
    double width() const { return icon + gap() + textWidth + trailing; }
};

Content contentOf(const QStyleOptionButton &option, const ButtonLook &look, const ButtonStyle &style) {
    Content content{.text = plainText(option.text)};
    if (!content.text.isEmpty()) content.textWidth = std::ceil(textWidth(content.text, style.label));
    if (look.icon || !option.icon.isNull()) content.icon = style.iconSize;
    const bool opensMenu = option.features & QStyleOptionButton::HasMenu && look.kind != ButtonKind::icon;
    if (look.trailingIcon || opensMenu) content.trailing = style.iconSize + Space::xs;
    return content;
}

void paintFace(const QStyleOptionButton &option, QPainter &painter, const QWidget *widget, const ButtonLook &look,
               const ButtonStyle &style) {
    const bool hovered = option.state & QStyle::State_MouseOver, down = option.state & QStyle::State_Sunken;
    const bool chosen = look.kind == ButtonKind::segmented && option.state & QStyle::State_On;
    QColor fill = chosen ? withOpacity(AppTheme::current().primary, 0.16) : style.background;
    if (down)
        fill = blend(fill, style.pressed);
    else if (hovered)
        fill = blend(fill, style.hovered);
    Box box{.fill = fill,
            .border = style.border,
            .radius = look.kind == ButtonKind::icon && !look.radius ? 999 : style.radius};
    if (look.kind == ButtonKind::segmented) box.open = openEdges(widget);
    paintBox(painter, option.rect, box);
    if (box.open & Qt::LeftEdge)
        painter.fillRect(QRect(option.rect.topLeft(), QSize(1, option.rect.height())), box.border);
}

} // namespace

void paintPushButton(const QStyleOptionButton &option, QPainter &painter, const QWidget *widget) {
    const auto *ours = qobject_cast<const Button *>(widget);
    const bool busy = ours && ours->isBusy();
    const ButtonLook look = lookOf(option, widget);
    const ButtonStyle style = styleOf(look, option.state & QStyle::State_Enabled);
    paintFace(option, painter, widget, look, style);

    Content content = contentOf(option, look, style);
    if (busy && content.icon == 0) content = {.icon = double(style.iconSize)}; // no room beside the text: in its place
    const int atLeast = int(content.width() - content.textWidth);
    const int padding = std::clamp((option.rect.width() - atLeast) / 2, 0, style.padding.width());
    const QRect inside = option.rect.adjusted(padding, 0, -padding, 0);
    content.textWidth = std::min(content.textWidth, double(inside.width() - atLeast));
    const QRect row =
        QStyle::alignedRect(option.direction, style.alignment & Qt::AlignHorizontal_Mask | Qt::AlignVCenter,
                            QSize(int(std::ceil(content.width())), inside.height()), inside);

    const double middle = row.top() + row.height() / 2.0, side = style.iconSize;
    const QRectF icon(row.left(), middle - side / 2, side, side);
    if (busy)
        paintSpinner(painter, icon, style.foreground, turningPhase(widget));
    else if (look.icon)
        paintIcon(painter, *look.icon, icon, style.foreground);
    else if (content.icon > 0)
        option.icon.paint(&painter, icon.toAlignedRect());
    const QRectF text(row.left() + content.icon + content.gap(), row.top(), content.textWidth, row.height());
    paintText(painter, text, content.text, style.label, Qt::AlignVCenter | Qt::AlignLeft);
    const QRectF end(row.right() + 1 - side, middle - side / 2, side, side);
    if (look.trailingIcon)
        paintIcon(painter, *look.trailingIcon, end, style.foreground);
    else if (content.trailing > 0)
        paintChevron(painter, end, Qt::DownArrow, style.foreground);
}

QSize pushButtonSize(const QStyleOptionButton &option, const QWidget *widget) {
    const ButtonLook look = lookOf(option, widget);
    const ButtonStyle style = styleOf(look);
    const Content content = contentOf(option, look, style);
    const double line =
        content.text.isEmpty() ? 0 : std::round(style.label.size * style.label.lineHeight * textScale());
    const QSizeF inside(content.width(), std::max(line, content.icon));
    return (inside + 2 * QSizeF(style.padding)).toSize().expandedTo(style.minimumSize);
}

void paintToolButton(const QStyleOption &option, QPainter &painter) {
    const ButtonStyle style = styleOf({.kind = ButtonKind::icon}, option.state & QStyle::State_Enabled);
    QColor fill = option.state & QStyle::State_On ? style.pressed : QColor(Qt::transparent);
    if (option.state & QStyle::State_Sunken)
        fill = blend(fill, style.pressed);
    else if (option.state & QStyle::State_MouseOver)
        fill = blend(fill, style.hovered);
    paintBox(painter, option.rect, {.fill = fill, .radius = Radius::medium});
}

void paintCheckMark(const QStyleOption &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    const bool enabled = option.state & QStyle::State_Enabled;
    const bool filled = option.state & (QStyle::State_On | QStyle::State_NoChange);
    const bool hovered = option.state & QStyle::State_MouseOver && enabled;
    const double side = std::min(option.rect.width(), option.rect.height());
    const QRectF box(option.rect.center().x() + 0.5 - side / 2, option.rect.center().y() + 0.5 - side / 2, side, side);
    const QColor fill =
        enabled ? (hovered ? blend(theme.primary, withOpacity(Qt::black, 0.08)) : theme.primary) : theme.disabled;
    const QColor edge = enabled ? (hovered ? theme.text : theme.hint) : theme.disabled;
    paintBox(painter, box,
             {.fill = filled ? fill : QColor(Qt::transparent),
              .border = filled ? QColor(Qt::transparent) : edge,
              .radius = side * 0.24,
              .borderWidth = 1.5});
    if (!filled) return;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(
        QPen(enabled ? theme.onPrimary : theme.surface, side / 9, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    const auto at = [&](double x, double y) { return box.topLeft() + QPointF(x, y) * side; };
    if (option.state & QStyle::State_NoChange)
        painter.drawLine(at(0.28, 0.5), at(0.72, 0.5));
    else
        painter.drawPolyline(QPolygonF{at(0.25, 0.52), at(0.43, 0.69), at(0.76, 0.33)});
    painter.restore();
}

void paintRadioMark(const QStyleOption &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    const bool enabled = option.state & QStyle::State_Enabled, on = option.state & QStyle::State_On;
    const bool hovered = option.state & QStyle::State_MouseOver && enabled;
    const double side = std::min(option.rect.width(), option.rect.height());
    const QRectF box(option.rect.center().x() + 0.5 - side / 2, option.rect.center().y() + 0.5 - side / 2, side, side);
    const QColor color = !enabled ? theme.disabled : on ? theme.primary : hovered ? theme.text : theme.hint;
    paintBox(painter, box, {.border = color, .radius = side, .borderWidth = on ? 2.0 : 1.5});
    if (on) paintBox(painter, box.adjusted(side / 4, side / 4, -side / 4, -side / 4), {.fill = color, .radius = side});
}

int ringDistance(const QFocusFrame &ring) {
    const QVariant wanted = ring.widget() ? ring.widget()->property(ringDistanceProperty) : QVariant();
    return wanted.isValid() ? wanted.toInt() : 4;
}

void paintFocusRing(const QStyleOption &option, QPainter &painter, const QWidget *frame) {
    const auto *focus = qobject_cast<const QFocusFrame *>(frame);
    const QWidget *target = focus ? focus->widget() : nullptr;
    double radius = Radius::small;
    if (const auto *button = qobject_cast<const Button *>(target))
        radius =
            button->look().kind == ButtonKind::icon && !button->look().radius ? 999 : styleOf(button->look()).radius;
    else if (qobject_cast<const QPushButton *>(target))
        radius = Radius::control;
    else if (qobject_cast<const QToolButton *>(target))
        radius = Radius::medium;
    else if (target && target->property(cornerRadiusProperty).isValid())
        radius = target->property(cornerRadiusProperty).toDouble();
    if (focus) radius += std::max(0, ringDistance(*focus) - 1);
    paintBox(painter, option.rect, {.border = AppTheme::current().selectedTab, .radius = radius, .borderWidth = 2});
}
