#include "features/itinerary/domain/day_row.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/itinerary_days.h"

namespace {

QStringList partsOf(const QString &place) {
    QStringList parts = place.split(',');
    for (QString &part : parts) part = part.trimmed();
    return parts;
}

QString titleOf(const ItineraryItem &day, const ItineraryItem *dayBefore) {
    if (day.activity == travelDay && dayBefore) {
        const QString from = dayBefore->locationName.isEmpty() ? dayBefore->venueName : dayBefore->locationName;
        if (!from.isEmpty() && !day.locationName.isEmpty() && from != day.locationName)
            return formatTravelTitle(from, day.locationName);
    }
    return placeTitle(day);
}

QStringList stationsOf(const QString &title) {
    QStringList stations = title.split("->");
    for (QString &station : stations) station = station.trimmed();
    return stations.size() > 1 ? stations : QStringList(title);
}

} // namespace

QString placeTitle(const ItineraryItem &day) {
    return day.venueName.isEmpty() ? day.locationName : day.venueName + ", " + day.locationName;
}

QString formatTravelTitle(const QString &from, const QString &to) {
    QStringList start = partsOf(from), end = partsOf(to);
    const bool isInOneCountry =
        start.size() > 1 && end.size() > 1 && start.last().compare(end.last(), Qt::CaseInsensitive) == 0;
    if (!isInOneCountry) return from + " - " + to;
    const QString country = start.takeLast();
    end.removeLast();
    return start.join(", ") + " - " + end.join(", ") + ", " + country;
}

QList<DayRow> dayRows(const Tour &tour, const DateFormat &format) {
    const DayVenues venues(tour);
    const ItineraryDays days = itineraryOf(tour);
    QList<DayRow> rows;
    rows.reserve(days.size());
    const ItineraryItem *dayBefore = nullptr;
    for (const auto &day : days) {
        const auto venue = venues.saved(*day);
        rows << DayRow{.day = day->day,
                       .date = format(day->date),
                       .activity = day->activity,
                       .title = stationsOf(titleOf(*day, dayBefore)),
                       .summary = day->summary,
                       .note = day->notes.value_or(QString()),
                       .isShow = isShow(*day),
                       .isConfirmed = day->confirmed,
                       .hasSavedVenue = venue != nullptr,
                       .contact = isShow(*day) ? venues.contact(*day) : ContactState(),
                       .papers = papersOf(*day, venue, tour)};
        dayBefore = day.get();
    }
    return rows;
}

QList<DayAction> dayActions(const DayRow &row, bool isReadOnly) {
    QList<DayAction> actions;
    if (!isReadOnly && !row.isConfirmed) actions << DayAction::Inquire << DayAction::Replace;
    if (row.hasSavedVenue) actions << DayAction::Messages;
    return actions;
}

AllShows allShows(const QList<DayRow> &rows) {
    int shows = 0, confirmed = 0, venues = 0, contacted = 0;
    for (const DayRow &row : rows) {
        if (!row.isShow) continue;
        ++shows;
        confirmed += row.isConfirmed;
        venues += row.hasSavedVenue;
        contacted += row.hasSavedVenue && row.contact.isContacted;
    }
    return {.areConfirmed = shows > 0 && confirmed == shows, .areContacted = venues > 0 && contacted == venues};
}
