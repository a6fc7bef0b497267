#include "features/itinerary/domain/calendar_entries.h"

#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/itinerary.h"

#include <QLocale>

CalendarEntries calendarEntries(const Tour &tour) {
    const DayVenues venues(tour);
    CalendarEntries entries;
    for (const auto &day : itineraryOf(tour))
        entries[day->date.date()] << CalendarEntry{.day = day->day,
                                                   .text = isShow(*day) && !day->venueName.isEmpty() ? day->venueName
                                                                                                     : day->activity,
                                                   .activity = day->activity,
                                                   .isShow = isShow(*day),
                                                   .isConfirmed = day->confirmed,
                                                   .isContacted = isShow(*day) && venues.contact(*day).isContacted};
    return entries;
}

QString describe(QDate date, const QList<CalendarEntry> &entries) {
    QStringList parts{QLocale::c().toString(date, "dddd, MMMM d, yyyy")};
    for (const CalendarEntry &entry : entries) {
        parts << entry.text;
        if (entry.isShow) parts << (entry.isConfirmed ? "confirmed" : "unconfirmed");
    }
    return parts.join(", ");
}
