#include "core/theme/app_colors.h"

#include "core/theme/app_theme.h"

QColor AppColors::subtleText() { return AppTheme::current().hint; }
QColor AppColors::disabledText() { return withOpacity(AppTheme::current().onSurface, 0.38); }
QColor AppColors::elevatedCardBackground() { return AppTheme::current().isDark() ? 0xFF1F232D : 0xFFF1F5F9; }
QColor AppColors::cardBackground() { return AppTheme::current().card; }
QColor AppColors::divider() { return AppTheme::current().divider; }
QColor AppColors::readOnlyField() {
    return AppTheme::current().isDark() ? withOpacity(Qt::white, 0.1) : QColor(0xFFEEEEEE);
}

QColor AppColors::positiveText() { return AppTheme::current().isDark() ? 0xFF34D399 : 0xFF065F46; }
QColor AppColors::pendingText() { return AppTheme::current().isDark() ? 0xFFF59E0B : 0xFF9A3412; }
QColor AppColors::errorText() { return AppTheme::current().isDark() ? 0xFFFF8A80 : 0xFFB91C1C; }

QColor AppColors::barrier() { return withOpacity(Qt::black, 0.65); }
QColor AppColors::positiveBackground() { return withOpacity(0xFF10B981, 0.12); }
QColor AppColors::errorBackground() { return withOpacity(0xFFEF4444, 0.12); }
QColor AppColors::pendingBackground() { return withOpacity(0xFFF59E0B, 0.12); }
