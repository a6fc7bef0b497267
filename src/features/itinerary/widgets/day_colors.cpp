#include "features/itinerary/widgets/day_colors.h"

#include "features/tours/domain/itinerary_days.h"

namespace {

// Bright colours are only to be read on dark ground.
template<quint32 light, quint32 dark> QColor ink() {
    return QColor::fromRgba(AppTheme::current().isDark() ? dark : light);
}

constexpr quint32 green = 0xFF065F46, rust = 0xFF9A3412, blue = 0xFF1E40AF, purple = 0xFF6B21A8;
constexpr quint32 brightBlue = 0xFF448AFF, brightPurple = 0xFFE040FB, orange = 0xFFFFAB40, teal = 0xFF009688;

StateLook tinted(const QColor &color, ThemeColor ink, double tint = 0.12) {
    return {ink, withOpacity(color, tint), withOpacity(color, 0.3)};
}

} // namespace

const DayColors &colorsOf(const QString &activity, bool isConfirmed) {
    static const DayColors confirmedShow{&AppTheme::primary, ink<green, 0xFF34D399>, &AppTheme::primary,
                                         StateColor::sure, green},
        openShow{&AppTheme::primary, ink<green, 0xFF34D399>, &AppTheme::primary, StateColor::pending, rust},
        travel{QColor(brightBlue), ink<blue, brightBlue>, QColor(brightBlue), brightBlue, blue},
        off{QColor(brightPurple), ink<purple, brightPurple>, QColor(brightPurple), brightPurple, purple},
        other{QColor(orange), ink<rust, orange>, QColor(teal), StateColor::pending, rust};
    if (activity == showDay) return isConfirmed ? confirmedShow : openShow;
    if (activity == travelDay) return travel;
    return activity == dayOff ? off : other;
}

StateLook contactLook(bool isContacted) {
    if (isContacted) return tinted(StateColor::done, ink<green, 0xFF34D399>);
    return {ink<0xFF64748B, 0xFF94A3B8>, ink<0xFFFFFFFF, 0xFF111318>, ink<0x4D64748B, 0x4D94A3B8>};
}

StateLook confirmationLook(bool isConfirmed) {
    return isConfirmed ? tinted(StateColor::done, ink<green, 0xFF34D399>)
                       : tinted(StateColor::pending, ink<rust, 0xFFF59E0B>);
}

StateLook paperLook(PaperStatus status) {
    constexpr double tint = 25. / 255;
    if (status == PaperStatus::Open) return tinted(StateColor::pending, ink<rust, 0xFFF59E0B>, tint);
    return status == PaperStatus::Issued ? tinted(StateColor::done, ink<green, 0xFF34D399>, tint)
                                         : tinted(StateColor::sure, ink<green, 0xFF10B981>, tint);
}
