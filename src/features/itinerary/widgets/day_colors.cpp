#include "features/itinerary/widgets/day_colors.h"

#include "features/tours/domain/itinerary_days.h"

namespace {

using StateInk::green, StateInk::rust, StateInk::blue;
constexpr quint32 purple = 0xFF6B21A8;
constexpr quint32 brightBlue = 0xFF448AFF, brightPurple = 0xFFE040FB, orange = 0xFFFFAB40, teal = 0xFF009688;

} // namespace

const DayColors &colorsOf(const QString &activity, bool isConfirmed) {
    static const DayColors confirmedShow{&AppTheme::primary, inkOfTheme<green, 0xFF34D399>, &AppTheme::primary,
                                         StateColor::sure, green},
        openShow{&AppTheme::primary, inkOfTheme<green, 0xFF34D399>, &AppTheme::primary, StateColor::pending, rust},
        travel{QColor(brightBlue), inkOfTheme<blue, brightBlue>, QColor(brightBlue), brightBlue, blue},
        off{QColor(brightPurple), inkOfTheme<purple, brightPurple>, QColor(brightPurple), brightPurple, purple},
        other{QColor(orange), inkOfTheme<rust, orange>, QColor(teal), StateColor::pending, rust};
    if (activity == showDay) return isConfirmed ? confirmedShow : openShow;
    if (activity == travelDay) return travel;
    return activity == dayOff ? off : other;
}

StateLook contactLook(bool isContacted) {
    if (isContacted) return tinted(StateColor::done, inkOfTheme<green, 0xFF34D399>);
    return {inkOfTheme<0xFF64748B, 0xFF94A3B8>, inkOfTheme<0xFFFFFFFF, 0xFF111318>, inkOfTheme<0x4D64748B, 0x4D94A3B8>};
}

StateLook confirmationLook(bool isConfirmed) {
    return isConfirmed ? tinted(StateColor::done, inkOfTheme<green, 0xFF34D399>)
                       : tinted(StateColor::pending, inkOfTheme<rust, 0xFFF59E0B>);
}

StateLook paperLook(PaperStatus status) {
    constexpr double tint = 25. / 255;
    if (status == PaperStatus::Open) return tinted(StateColor::pending, inkOfTheme<rust, 0xFFF59E0B>, tint);
    return status == PaperStatus::Issued ? tinted(StateColor::done, inkOfTheme<green, 0xFF34D399>, tint)
                                         : tinted(StateColor::sure, inkOfTheme<green, 0xFF10B981>, tint);
}
