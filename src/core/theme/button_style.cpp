#include "core/theme/button_style.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"

namespace {

ButtonLook lookOfKind(ButtonKind kind, const AppTheme &theme) {
    ButtonLook look{.background = Qt::transparent,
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
        look.background = theme.primary;
        look.foreground = theme.onPrimary;
        look.hovered = withOpacity(Qt::white, theme.isDark() ? 0.12 : 0.15);
        look.pressed = withOpacity(theme.isDark() ? Qt::black : Qt::white, 0.15);
        look.label.weight = 700;
        break;
    case ButtonKind::filled:
        look.background = theme.primary;
        look.foreground = theme.onPrimary;
        look.hovered = withOpacity(theme.onPrimary, 0.08);
        look.pressed = withOpacity(theme.onPrimary, 0.12);
        look.padding = {24, 10};
        break;
    case ButtonKind::outlined:
        look.border = theme.divider;
        break;
    case ButtonKind::text:
        look.foreground = theme.textButton;
        look.padding = {12, 10};
        look.minimumSize = {48, 40};
        break;
    case ButtonKind::icon:
        look.foreground = theme.text;
        look.hovered = withOpacity(theme.primary, 0.10);
        look.pressed = withOpacity(theme.primary, 0.20);
        look.padding = {8, 8};
        look.minimumSize = {40, 40};
        break;
    case ButtonKind::segmented:
        look.border = theme.divider;
        look.padding = {16, 10};
        look.radius = Radius::large;
        look.minimumSize = {48, 40};
        break;
    }
    return look;
}

void dim(ButtonLook &look, const AppTheme &theme) {
    if (look.background.alpha() > 0) look.background = withOpacity(theme.onSurface, 0.12);
    if (look.border.alpha() > 0) look.border = withOpacity(theme.onSurface, 0.12);
    look.foreground = AppColors::disabledText();
    look.hovered = look.pressed = Qt::transparent;
}

} // namespace

ButtonLook lookOf(const ButtonStyle &style, bool enabled) {
    const AppTheme &theme = AppTheme::current();
    ButtonLook look = lookOfKind(style.kind, theme);
    if (style.background) look.background = *style.background;
    if (style.foreground) look.foreground = *style.foreground;
    if (style.border) look.border = *style.border;
    if (style.padding) look.padding = *style.padding;
    if (style.radius) look.radius = *style.radius;
    if (style.weight) look.label.weight = *style.weight;
    if (style.fontSize) look.label.size = *style.fontSize;
    look.iconSize = scaled(style.iconSize.value_or(look.iconSize));
    if (style.padding) look.minimumSize.setWidth(0);
    if (style.minimumHeight) look.minimumSize.setHeight(*style.minimumHeight);
    if (style.kind == ButtonKind::icon) look.minimumSize.setWidth(look.minimumSize.height());
    if (!style.reactsToPointer) look.hovered = look.pressed = Qt::transparent;
    if (!enabled) dim(look, theme);
    look.label.color = look.foreground;
    look.alignment = style.alignment;
    return look;
}
