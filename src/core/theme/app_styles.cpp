#include "core/theme/app_styles.h"

#include "core/theme/app_theme.h"

QList<BoxShadow> AppStyles::shadowSubtle() { return {{withOpacity(Qt::black, 0.18), {0, 3}, 10}}; }
QList<BoxShadow> AppStyles::shadowMedium() { return {{withOpacity(Qt::black, 0.28), {0, 6}, 18}}; }
QList<BoxShadow> AppStyles::shadowElevated() { return {{withOpacity(Qt::black, 0.40), {0, 12}, 32}}; }
QList<BoxShadow> AppStyles::shadowPrimaryGlow() { return {{withOpacity(0xFF34D399, 0.22), {0, 4}, 16}}; }

ButtonLook AppStyles::textButtonNoPadding() {
    return {.kind = ButtonKind::text,
            .foreground = &AppTheme::primary,
            .padding = QSize(0, 0),
            .minimumHeight = 0,
            .alignment = Qt::AlignLeft};
}
