#pragma once
// What the overview of a tour tells of its days.
#include "core/utils/date_format.h"
#include "features/tours/domain/itinerary_days.h"

struct ListedDay {
    qint64 number = 0;
    bool isShow = false;
    QString date, activity;
    QString venue, absence; // one of them: "No venue", "In transit", "TBA"
    QStringList stations;   // one place, or several on the way
    bool operator==(const ListedDay &) const = default;
};
ListedDay listedDay(const ItineraryItem &day, const DateFormat &format);

struct ScheduleLine {
    QString label, value;
    bool isLong = false; // a text of several lines
    bool operator==(const ScheduleLine &) const = default;
};
struct ScheduleSection {
    QString heading;
    QList<ScheduleLine> lines;
    bool operator==(const ScheduleSection &) const = default;
};

struct DayDetails {
    QString date, title, place, activity, summary;
    bool isConfirmed = false;
    QList<ScheduleSection> schedule; // of a confirmed show; what is unknown is left out
    bool operator==(const DayDetails &) const = default;
};
DayDetails detailsOf(const Tour &tour, qsizetype position, const DateFormat &format); // by its place in the itinerary
