#include "core/theme/button_style.h"

#include "core/theme/measures.h"

namespace {

ButtonLook lookOfKind(ButtonKind kind, const AppTheme &theme) {
    const QColor none = Qt::transparent;
    const auto label = [](double size, int weight) {
        return TextStyle{.size = size, .weight = weight, .lineHeight = 1.43};
    };
    const auto look = [&](QColor background, QColor foreground, QColor border, QColor hovered, QColor pressed,
                          QSize padding, TextStyle text, QSize minimum) {
        return ButtonLook{background, foreground, border,  hovered, pressed, padding, double(Radius::control),
                          text,       18,         minimum, {}};
    };
    const QColor primaryTint = withOpacity(theme.primary, 0.08);
    const QColor primaryPress = withOpacity(theme.primary, 0.16);
    switch (kind) {
    case ButtonKind::elevated:
        return look(theme.primary, theme.onPrimary, none, withOpacity(Qt::white, theme.isDark() ? 0.12 : 0.15),
                    theme.isDark() ? withOpacity(Qt::black, 0.15) : withOpacity(Qt::white, 0.15), {22, 14},
                    label(14, 700), {64, 40});
    case ButtonKind::filled:
        return look(theme.primary, theme.onPrimary, none, withOpacity(theme.onPrimary, 0.08),
                    withOpacity(theme.onPrimary, 0.12), {24, 10}, label(14, 600), {64, 40});
    case ButtonKind::outlined:
        return look(none, theme.outlinedButton, theme.divider, primaryTint, primaryPress, {22, 14}, label(14, 600),
                    {64, 40});
    case ButtonKind::text:
        return look(none, theme.textButton, none, primaryTint, primaryPress, {12, 10}, label(14, 600), {48, 40});
    case ButtonKind::icon:
        return look(none, theme.text, none, withOpacity(theme.primary, 0.10), withOpacity(theme.primary, 0.20), {8, 8},
                    label(14, 600), {40, 40});
    case ButtonKind::segmented:
        return look(none, theme.outlinedButton, theme.divider, primaryTint, primaryPress, {16, 10}, label(14, 600),
                    {48, 40});
    }
    Q_UNREACHABLE();
}

void dim(ButtonLook &look, const AppTheme &theme) {
    if (look.background.alpha() > 0) look.background = withOpacity(theme.onSurface, 0.12);
    if (look.border.alpha() > 0) look.border = withOpacity(theme.onSurface, 0.12);
    look.foreground = withOpacity(theme.onSurface, 0.38);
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
    if (style.minimumHeight) look.minimumSize.setHeight(*style.minimumHeight);
    if (!style.reactsToPointer) look.hovered = look.pressed = Qt::transparent;
    if (!enabled) dim(look, theme);
    look.label.color = look.foreground;
    look.alignment = style.alignment;
    return look;
}
