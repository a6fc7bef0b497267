#include "features/itinerary/widgets/day_colors.h"

#include "features/itinerary/domain/itinerary_days.h"

const DayColors &colorsOf(const ItineraryItem &day) {
    static const QColor blue(0xFF448AFF), purple(0xFFE040FB), orange(0xFFFFAB40), teal(0xFF009688), rust(0xFF9A3412);
    static const DayColors confirmedShow{&AppTheme::primary, &AppTheme::primary, StateColor::sure, 0xFF065F46},
        openShow{&AppTheme::primary, &AppTheme::primary, StateColor::pending, rust},
        travel{blue, blue, blue, 0xFF1E40AF}, off{purple, purple, purple, 0xFF6B21A8},
        other{orange, teal, StateColor::pending, rust};
    if (isShow(day)) return day.confirmed ? confirmedShow : openShow;
    if (day.activity == travelDay) return travel;
    return day.activity == dayOff ? off : other;
}
