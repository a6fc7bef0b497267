#pragma once
// The colours by which days and their states are told apart, on every screen that shows an itinerary.
#include "core/theme/state_look.h"
#include "features/itinerary/domain/show_papers.h"

struct DayColors {
    ThemeColor accent;    // of its activity, in lists and dialogs
    ThemeColor ink;       // of text on a tint of that
    ThemeColor breakdown; // in the months behind the statistics
    QColor calendar;      // where shows also tell whether they are confirmed
    QColor calendarText;  // on a light ground
};
const DayColors &colorsOf(const QString &activity, bool isConfirmed);
inline const DayColors &colorsOf(const ItineraryItem &day) { return colorsOf(day.activity, day.confirmed); }

namespace StateColor {
inline const QColor done = 0xFF34D399;    // contacted, confirmed
inline const QColor sure = 0xFF10B981;    // the same where it is small, and free dates
inline const QColor pending = 0xFFF59E0B; // unconfirmed
inline const QColor missing = 0xFFFF5252; // not contacted, not free
} // namespace StateColor

StateLook contactLook(bool isContacted);
StateLook confirmationLook(bool isConfirmed);
StateLook paperLook(PaperStatus status);
