#include "core/theme/state_look.h"

StateLook tinted(const QColor &color, ThemeColor ink, double tint) {
    return {ink, withOpacity(color, tint), withOpacity(color, 0.3)};
}

ButtonLook badgeLook(AppIcon icon, const StateLook &look) {
    return {.kind = ButtonKind::outlined,
            .icon = icon,
            .background = look.fill,
            .foreground = look.ink,
            .border = look.border,
            .padding = QSize(10, 4),
            .radius = 100,
            .weight = 600,
            .fontSize = 12,
            .iconSize = 14,
            .minimumHeight = 28};
}
