#pragma once
// What a row of the itinerary list says of its day.
#include "core/utils/date_format.h"
#include "features/itinerary/domain/show_papers.h"

struct DayRow {
    qint64 day = 0;
    QString date, activity;
    QStringList title; // stations, with an arrow between each two
    QString summary, note;
    bool isShow = false, isConfirmed = false, hasSavedVenue = false;
    ContactState contact;
    ShowPapers papers;
    bool operator==(const DayRow &) const = default;
};
QList<DayRow> dayRows(const Tour &tour, const DateFormat &format);

QString placeTitle(const ItineraryItem &day); // "Blue Room, Leeds, UK"; the place alone without a venue
QString formatTravelTitle(const QString &from, const QString &to); // "Berlin - Hamburg, Germany"

// The entries of a day's menu, in their order; a divider stands before the messages when others come before them.
enum class DayAction { Inquire, Replace, Messages };
QList<DayAction> dayActions(const DayRow &row, bool isReadOnly);

// What the menu of the whole itinerary would do next.
struct AllShows {
    bool areConfirmed = false, areContacted = false;
    bool operator==(const AllShows &) const = default;
};
AllShows allShows(const QList<DayRow> &rows);
