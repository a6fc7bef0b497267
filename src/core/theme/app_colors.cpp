#include "core/theme/app_colors.h"

#include "core/theme/app_theme.h"

namespace {

QColor byBrightness(QRgb light, QRgb dark) { return AppTheme::current().isDark() ? dark : light; }

} // namespace

QColor AppColors::subtleText() { return byBrightness(0xFF64748B, 0xFF94A3B8); }
QColor AppColors::disabledText() { return withOpacity(AppTheme::current().onSurface, 0.38); }
QColor AppColors::elevatedCardBackground() { return byBrightness(0xFFF1F5F9, 0xFF1F232D); }
QColor AppColors::cardBackground() { return byBrightness(0xFFFFFFFF, 0xFF171A21); }
QColor AppColors::divider() { return byBrightness(0xFFE2E8F0, 0xFF282C37); }
QColor AppColors::readOnlyField() {
    return AppTheme::current().isDark() ? withOpacity(Qt::white, 0.1) : QColor(0xFFEEEEEE);
}

QColor AppColors::barrier() { return withOpacity(Qt::black, 0.65); }
QColor AppColors::positiveBackground() { return withOpacity(0xFF10B981, 0.12); }
QColor AppColors::errorBackground() { return withOpacity(0xFFEF4444, 0.12); }
QColor AppColors::pendingBackground() { return withOpacity(0xFFF59E0B, 0.12); }
