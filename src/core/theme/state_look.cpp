#include "core/theme/state_look.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"

QColor subtleInk() { return blend(AppColors::subtleText(), withOpacity(AppTheme::current().onSurface, 0.15)); }

StateLook tinted(const QColor &color, ThemeColor ink, double tint) {
    return {ink, withOpacity(color, tint), withOpacity(color, 0.3)};
}

ButtonLook badgeLook(AppIcon icon, const StateLook &look) {
    return {.kind = ButtonKind::outlined,
            .icon = icon,
            .background = look.fill,
            .foreground = look.ink,
            .border = look.border,
            .radius = 100,
            .minimumHeight = ButtonHeight::row};
}
