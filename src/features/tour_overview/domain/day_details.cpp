#include "features/tour_overview/domain/day_details.h"

#include "features/itinerary/domain/day_row.h"
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

namespace {

QString absenceOf(const ItineraryItem &day) {
    if (isShow(day)) return "No venue";
    return day.activity == travelDay ? "In transit" : "TBA";
}

QString orElse(const QString &text, const QString &otherwise) { return text.isEmpty() ? otherwise : text; }

QString travelTitle(const ItineraryDays &days, qsizetype position) {
    const QString &to = days[position]->locationName;
    if (position == 0) return to;
    const ItineraryItem &before = *days[position - 1];
    const QString from = orElse(before.locationName, before.venueName);
    return from.isEmpty() || from == to ? to : formatTravelTitle(from, to);
}

QList<ScheduleSection> scheduleOf(const ShowSchedule &show) {
    const QList<ScheduleSection> all{
        {"Show Day Schedule",
         {{"Load-In", show.loadInTime},
          {"Soundcheck", show.soundcheckTime},
          {"Doors", show.doorsTime},
          {"Support", show.supportTime},
          {"Headliner", show.headlinerTime},
          {"Curfew", show.curfewTime}}},
        {"Contacts",
         {{"Venue Contact", show.venueContactName.value_or(QString())},
          {"Venue Phone", show.venueContactPhone.value_or(QString())},
          {"Production Contact", show.productionContactName.value_or(QString())},
          {"Production Phone", show.productionContactPhone.value_or(QString())}}},
        {"Logistics & Notes",
         {{"Parking", show.parkingInfo.value_or(QString()), true}, {"Notes", show.notes.value_or(QString()), true}}},
        {"Technical Details", {{"PA/Sound Info", show.technicalNotes.value_or(QString()), true}}}};
    QList<ScheduleSection> known;
    for (ScheduleSection section : all) {
        section.lines.removeIf([](const ScheduleLine &line) { return line.value.isEmpty(); });
        if (!section.lines.isEmpty()) known << section;
    }
    return known;
}

} // namespace

ListedDay listedDay(const ItineraryItem &day, const DateFormat &format) {
    ListedDay listed{.number = day.day,
                     .isShow = isShow(day),
                     .date = format(day.date),
                     .activity = day.activity,
                     .venue = day.venueName,
                     .absence = day.venueName.isEmpty() ? absenceOf(day) : QString()};
    for (const QString &station : day.locationName.split("->"))
        if (!station.trimmed().isEmpty()) listed.stations << station.trimmed();
    return listed;
}

DayDetails detailsOf(const Tour &tour, qsizetype position, const DateFormat &format) {
    const ItineraryDays days = itineraryOf(tour);
    if (position < 0 || position >= days.size()) return {};
    const ItineraryItem &day = *days[position];
    DayDetails details{.date = format(day.date),
                       .title = day.activity == travelDay ? travelTitle(days, position)
                                                          : orElse(day.venueName, day.locationName),
                       .place = day.venueName.isEmpty() ? QString() : day.locationName,
                       .activity = day.activity,
                       .summary = day.summary,
                       .isConfirmed = day.confirmed};
    const auto venue = day.confirmed ? DayVenues(tour).saved(day) : nullptr;
    if (venue && venue->confirmedSchedule) details.schedule = scheduleOf(*venue->confirmedSchedule);
    return details;
}
