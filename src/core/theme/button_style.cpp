#include "core/theme/button_style.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"

namespace {

ButtonStyle styleOfKind(ButtonKind kind, const AppTheme &theme) {
    ButtonStyle style{.background = Qt::transparent,
                      .foreground = theme.outlinedButton,
                      .border = Qt::transparent,
                      .hovered = withOpacity(theme.primary, 0.08),
                      .pressed = withOpacity(theme.primary, 0.16),
                      .padding = {22, 14},
                      .radius = Radius::control,
                      .label = {.size = 14, .weight = 600, .lineHeight = 1.43},
                      .iconSize = 18,
                      .minimumSize = {64, 40}};
    switch (kind) {
    case ButtonKind::elevated:
    case ButtonKind::filled:
        style.background = theme.primary;
        style.foreground = theme.onPrimary;
        style.hovered = withOpacity(Qt::white, theme.isDark() ? 0.12 : 0.15);
        style.pressed = withOpacity(theme.isDark() ? Qt::black : Qt::white, 0.15);
        if (kind == ButtonKind::elevated)
            style.label.weight = 700;
        else
            style.padding = {24, 10};
        break;
    case ButtonKind::outlined:
        style.border = theme.divider;
        break;
    case ButtonKind::text:
        style.foreground = theme.textButton;
        style.padding = {12, 10};
        style.minimumSize = {48, 40};
        break;
    case ButtonKind::icon:
        style.foreground = theme.text;
        style.hovered = withOpacity(theme.primary, 0.10);
        style.pressed = withOpacity(theme.primary, 0.20);
        style.padding = {8, 8};
        style.minimumSize = {40, 40};
        break;
    case ButtonKind::segmented:
        style.border = theme.divider;
        style.padding = {16, 10};
        style.radius = Radius::large;
        style.minimumSize = {48, 40};
        break;
    }
    return style;
}

// What a button of a given height has around its text or icon.
QSize paddingWithin(int height, const ButtonStyle &style, bool isIcon) {
    const double inside = isIcon ? style.iconSize : style.label.size * style.label.lineHeight;
    const int above = std::max(0, int(height - inside) / 2);
    return isIcon ? QSize(above, above) : QSize(height / 2 - Space::xs, above);
}

void dim(ButtonStyle &style, const AppTheme &theme) {
    if (style.background.alpha() > 0) style.background = withOpacity(theme.onSurface, 0.12);
    if (style.border.alpha() > 0) style.border = withOpacity(theme.onSurface, 0.12);
    style.foreground = AppColors::disabledText();
    style.hovered = style.pressed = Qt::transparent;
}

} // namespace

ButtonStyle styleOf(const ButtonLook &look, bool enabled) {
    const AppTheme &theme = AppTheme::current();
    ButtonStyle style = styleOfKind(look.kind, theme);
    if (look.minimumHeight) {
        style.minimumSize.setHeight(*look.minimumHeight);
        if (*look.minimumHeight <= ButtonHeight::row) {
            style.label.size = 13;
            style.iconSize = 16;
        }
    }
    if (look.background) style.background = *look.background;
    if (look.foreground) style.foreground = *look.foreground;
    if (look.border) style.border = *look.border;
    if (look.radius) style.radius = *look.radius;
    if (look.weight) style.label.weight = *look.weight;
    if (look.fontSize) style.label.size = *look.fontSize;
    if (look.iconSize) style.iconSize = *look.iconSize;
    if (look.padding)
        style.padding = *look.padding;
    else if (look.minimumHeight)
        style.padding = paddingWithin(*look.minimumHeight, style, look.kind == ButtonKind::icon);
    style.iconSize = scaled(style.iconSize);
    if (look.padding) style.minimumSize.setWidth(0);
    if (look.kind == ButtonKind::icon) style.minimumSize.setWidth(style.minimumSize.height());
    if (!enabled) dim(style, theme);
    style.label.color = style.foreground;
    style.alignment = look.alignment;
    return style;
}
