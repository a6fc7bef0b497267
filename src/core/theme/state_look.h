#pragma once
// A word about a state, on its tint. Bright colours are only to be read on dark ground, so each has an ink for the light
// one.
#include "core/theme/app_theme.h"
#include "core/theme/button_style.h"

struct StateLook {
    ThemeColor ink, fill, border;
};

template<quint32 light, quint32 dark> QColor inkOfTheme() {
    return QColor::fromRgba(AppTheme::current().isDark() ? dark : light);
}

namespace StateInk {
inline constexpr quint32 green = 0xFF065F46, rust = 0xFF9A3412, blue = 0xFF1E40AF; // on light ground
}

QColor subtleInk(); // the subtle text is too pale on a grey tint

StateLook tinted(const QColor &color, ThemeColor ink, double tint = 0.12);

ButtonLook badgeLook(AppIcon icon,
                     const StateLook &look); // of a small round button that shows the state and changes it
