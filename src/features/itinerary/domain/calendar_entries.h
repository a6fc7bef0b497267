#pragma once
// What the month calendar says on each date of an itinerary.
#include "features/tours/domain/itinerary_days.h"

struct CalendarEntry {
    qint64 day = 0;
    QString text; // a show's venue, else the activity
    QString activity;
    bool isShow = false, isConfirmed = false, isContacted = false;
    bool operator==(const CalendarEntry &) const = default;
};
using CalendarEntries = QMap<QDate, QList<CalendarEntry>>; // of one date in the order of the itinerary

CalendarEntries calendarEntries(const Tour &tour);
QString describe(QDate date, const QList<CalendarEntry> &entries); // in words, for a screen reader
