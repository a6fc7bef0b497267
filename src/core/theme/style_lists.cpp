#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/theme/style_parts.h"

namespace {

constexpr int iconSide = 18;
const TextStyle menuText{.size = 14, .weight = 500, .lineHeight = 1.43};

struct MenuLabel {
    QString text, shortcut;
};
MenuLabel labelOf(const QStyleOptionMenuItem &option) {
    const QStringList parts = option.text.split('\t');
    return {QString(parts[0]).remove(QRegularExpression("&(?!&)")), parts.value(1)};
}

// Where no desktop effects blend windows, pixels that the box only touches would show black below.
void paintWindowBox(QPainter &painter, const QRect &rect, const Box &box) {
    for (const QRect &part : roundRegion(rect, int(box.radius))) painter.fillRect(part, box.border);
    paintBox(painter, rect, box);
}

TextStyle colored(TextStyle style, QColor color) {
    style.color = color;
    return style;
}

} // namespace

void paintMenuPanel(const QStyleOption &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    paintWindowBox(painter, option.rect,
                   {.fill = theme.dropdownMenu, .border = theme.divider, .radius = Radius::control});
}

void paintMenuItem(const QStyleOptionMenuItem &option, QPainter &painter, bool isDestructive) {
    const AppTheme &theme = AppTheme::current();
    const bool enabled = option.state & QStyle::State_Enabled;
    const QRect row = option.rect;
    if (option.menuItemType == QStyleOptionMenuItem::Separator) {
        painter.fillRect(QRect(row.left() + Space::m, row.center().y(), row.width() - 2 * Space::m, 1), theme.divider);
        return;
    }
    if (option.state & QStyle::State_Selected && enabled)
        paintBox(painter, row.adjusted(Space::xs, 1, -Space::xs, -1),
                 {.fill = withOpacity(theme.primary, 0.14), .radius = Radius::medium});

    const bool checked = option.checked && enabled;
    const QColor color = !enabled        ? AppColors::disabledText()
                         : isDestructive ? AppColors::errorText()
                         : checked       ? theme.selectedTab
                                         : theme.dropdownMenuText;
    const double middle = row.top() + row.height() / 2.0;
    double x = row.left() + Space::l;
    if (option.menuHasCheckableItems) {
        if (option.checked)
            paintIcon(painter, AppIcon::check, {x, middle - iconSide / 2.0, iconSide, iconSide},
                      enabled ? theme.selectedTab : color);
        x += iconSide + Space::s;
    }
    if (option.maxIconWidth > 0) {
        option.icon.paint(&painter, QRectF(x, middle - iconSide / 2.0, iconSide, iconSide).toAlignedRect(),
                          Qt::AlignCenter, enabled ? QIcon::Normal : QIcon::Disabled);
        x += iconSide + Space::m;
    }
    const MenuLabel label = labelOf(option);
    const QRectF text(x, row.top(), row.right() - Space::l - x, row.height());
    TextStyle style = colored(menuText, color);
    if (checked) style.weight = 700;
    paintText(painter, text, label.text, style, Qt::AlignVCenter | Qt::AlignLeft);
    paintText(painter, text, label.shortcut, colored(menuText, enabled ? theme.hint : color),
              Qt::AlignVCenter | Qt::AlignRight);
    if (option.menuItemType == QStyleOptionMenuItem::SubMenu)
        paintChevron(painter, {row.right() - Space::l - 12.0, middle - 8, 16, 16}, Qt::RightArrow,
                     enabled ? theme.hint : color);
}

QSize menuItemSize(const QStyleOptionMenuItem &option) {
    if (option.menuItemType == QStyleOptionMenuItem::Separator)
        return {1, Space::s + 1};                                             // what has no width has no place
    const QFontMetricsF metrics(TextStyle{.size = 14, .weight = 700}.font()); // a checked one is bold
    const MenuLabel label = labelOf(option);
    double width = metrics.horizontalAdvance(label.text) + 2 * Space::l;
    if (!label.shortcut.isEmpty()) width += metrics.horizontalAdvance(label.shortcut) + Space::xxl;
    if (option.menuHasCheckableItems) width += iconSide + Space::s;
    if (option.maxIconWidth > 0) width += iconSide + Space::m;
    if (option.menuItemType == QStyleOptionMenuItem::SubMenu) width += Space::xl;
    return QSizeF(std::ceil(width), std::ceil(metrics.height()) + 2 * 9).toSize();
}

void paintToolTip(const QStyleOption &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    paintWindowBox(
        painter, option.rect,
        {.fill = theme.snackBar, .border = theme.isDark() ? theme.divider : theme.snackBar, .radius = toolTipRadius});
}

QRegion roundRegion(const QRect &box, int radius) {
    QRegion region(box.adjusted(0, radius, 0, -radius));
    for (int row = 0; row < radius; ++row) {
        const double rise = radius - row - 1;
        const int inset = int(radius - std::sqrt(radius * radius - rise * rise));
        region += QRect(box.left() + inset, box.top() + row, box.width() - 2 * inset, 1);
        region += QRect(box.left() + inset, box.bottom() - row, box.width() - 2 * inset, 1);
    }
    return region;
}

void paintTab(const QStyleOptionTab &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    const bool chosen = option.state & QStyle::State_Selected, enabled = option.state & QStyle::State_Enabled;
    if (option.state & QStyle::State_MouseOver && enabled && !chosen)
        paintBox(painter, option.rect.adjusted(2, 4, -2, -4),
                 {.fill = withOpacity(theme.primary, 0.08), .radius = Radius::medium});
    if (option.state & QStyle::State_HasFocus && option.state & QStyle::State_KeyboardFocusChange)
        paintBox(painter, option.rect.adjusted(2, 4, -2, -4),
                 {.border = theme.selectedTab, .radius = Radius::medium, .borderWidth = 2});
    const QColor color = !enabled ? AppColors::disabledText() : chosen ? theme.selectedTab : theme.unselectedTab;
    QRectF row = option.rect.adjusted(Space::l, 0, -Space::l, 0);
    if (!option.icon.isNull()) {
        option.icon.paint(&painter,
                          QRectF(row.left(), row.center().y() - iconSide / 2.0, iconSide, iconSide).toAlignedRect());
        row.adjust(iconSide + Space::s, 0, 0, 0);
    }
    paintText(painter, row, QString(option.text).remove(QRegularExpression("&(?!&)")),
              {.size = 13, .weight = chosen ? 600 : 500, .color = color});
    if (!chosen) return;
    const QRectF tab = option.rect;
    paintBox(painter, {tab.left(), tab.bottom() - 2, tab.width(), 2}, {.fill = theme.primary, .radius = 1});
}

QSize tabSize(const QStyleOptionTab &option) {
    const QFontMetricsF metrics(TextStyle{.size = 13, .weight = 600}.font());
    const double icon = option.icon.isNull() ? 0 : iconSide + Space::s;
    const double buttons = option.leftButtonSize.width() + option.rightButtonSize.width();
    return QSizeF(std::ceil(metrics.horizontalAdvance(option.text)) + icon + buttons + 2 * Space::l,
                  std::ceil(metrics.height()) + 2 * Space::m)
        .toSize();
}

void paintRow(const QStyleOptionViewItem &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    if (option.backgroundBrush.style() != Qt::NoBrush) painter.fillRect(option.rect, option.backgroundBrush);
    if (!(option.state & QStyle::State_Enabled)) return;
    if (option.state & QStyle::State_Selected)
        painter.fillRect(option.rect, withOpacity(theme.primary, 0.16));
    else if (option.state & QStyle::State_MouseOver)
        painter.fillRect(option.rect, withOpacity(theme.primary, 0.08));
}

void paintHeader(const QStyleOptionHeader &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    const QRect box = option.rect;
    painter.fillRect(box, theme.card);
    painter.fillRect(QRect(box.left(), box.bottom(), box.width(), 1), theme.divider);
    const bool sorted = option.sortIndicator != QStyleOptionHeader::None;
    const bool hovered = option.state & QStyle::State_MouseOver;
    const QRectF text = box.adjusted(Space::s, 0, -Space::s - (sorted ? 16 : 0), 0);
    paintText(painter, text, option.text,
              {.size = 12, .weight = 600, .color = hovered || sorted ? theme.text : theme.hint},
              Qt::AlignVCenter | option.textAlignment & Qt::AlignHorizontal_Mask);
    if (sorted)
        paintChevron(painter, {box.right() - Space::s - 14.0, box.center().y() - 7.0, 16, 16},
                     option.sortIndicator == QStyleOptionHeader::SortUp ? Qt::UpArrow : Qt::DownArrow, theme.text);
}
