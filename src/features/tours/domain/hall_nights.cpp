#include "features/tours/domain/hall_nights.h"

#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

namespace {

QDate earliest(const Nights &nights) { return *std::ranges::min_element(nights); }

void setNight(Venue &venue, QDate night) {
    ShowSchedule schedule = venue.confirmedSchedule ? *venue.confirmedSchedule : ShowSchedule();
    schedule.date = DateTime(night);
    venue.confirmedSchedule = shared(std::move(schedule));
}

} // namespace

Nights datesOf(const QList<DateTime> &moments) {
    Nights dates;
    for (const DateTime &moment : moments) dates.insert(moment.date());
    return dates;
}

QList<DateTime> ascending(const Nights &dates) {
    QList<QDate> days(dates.begin(), dates.end());
    std::ranges::sort(days);
    QList<DateTime> midnights;
    for (const QDate day : std::as_const(days)) midnights << DateTime(day);
    return midnights;
}

NightsByHall confirmedNights(const ItineraryDays &days, const DayVenues &venues) {
    NightsByHall nights;
    for (const auto &day : days)
        if (isConfirmedShow(*day))
            if (const auto venue = venues.saved(*day)) nights[venue->key()].insert(day->date.date());
    return nights;
}

bool isBookedNight(const ItineraryItem &day, const Records<Venue> &venues) {
    return isShow(day) && std::ranges::any_of(venues, [&day](const auto &venue) {
               const auto &schedule = venue->confirmedSchedule;
               return schedule && schedule->date.date() == day.date.date() && isAt(day, *venue);
           });
}

ItineraryDays bookedShows(const Tour &tour) {
    ItineraryDays shows = itineraryOf(tour);
    shows.removeIf([](const auto &day) { return !isConfirmedShow(*day); });
    QSet<std::pair<QDate, QString>> known;
    for (const auto &show : std::as_const(shows))
        known.insert({show->date.date(), nameAndPlace(show->venueName, show->locationName)});
    for (const auto &venue : tour.savedVenues) {
        if (!venue->confirmedSchedule) continue;
        const std::pair night{venue->confirmedSchedule->date.date(), nameAndPlace(venue->venueName, venue->location)};
        if (known.contains(night)) continue;
        known.insert(night);
        shows << shared(ItineraryItem{.date = DateTime(night.first),
                                      .activity = showDay,
                                      .venueName = venue->venueName,
                                      .locationName = venue->location,
                                      .confirmed = true});
    }
    return shows;
}

// One schedule serves all confirmed nights and bears the date of one of them. That may be one which the plan in use lacks:
// it stays when those of the plan are given up.
Venue withNights(Venue venue, Nights before, const Nights &now) {
    const QDate own = venue.confirmedSchedule ? venue.confirmedSchedule->date.date() : QDate();
    const bool stays = own.isValid() && now.isEmpty() && !before.isEmpty() && !before.contains(own);
    if (own.isValid() && !stays) before.insert(own);
    const Nights come = now - before;
    venue.availableDates = ascending((datesOf(venue.availableDates) + (before - now)) - now);

    if (now.isEmpty()) {
        if (!stays) venue.confirmedSchedule = nullptr;
    } else if (!venue.confirmedSchedule || !now.contains(venue.confirmedSchedule->date.date())) {
        setNight(venue, earliest(come.isEmpty() ? now : come));
    }
    return venue;
}

Tour withNights(Tour tour, const NightsByHall &before, const NightsByHall &now) {
    if (before == now) return tour;
    const DayVenues venues(tour);
    for (auto &venue : tour.savedVenues) {
        const QString hall = venues.hallOf(*venue);
        const Nights were = before.value(hall), are = now.value(hall);
        const auto &schedule = venue->confirmedSchedule;
        const bool isConcerned = hall == venue->key() || (schedule && were.contains(schedule->date.date()));
        if (were != are && isConcerned) venue = shared(withNights(*venue, were, are));
    }
    return tour;
}

Tour withSchedules(Tour tour) {
    const ItineraryDays days = itineraryOf(tour);
    const DayVenues venues(tour);
    const NightsByHall nights = confirmedNights(days, venues);
    if (nights.isEmpty()) return tour;
    QSet<QString> served;
    Nights planned;
    for (const auto &day : days) {
        planned << day->date.date();
        if (day->confirmed && isBookedNight(*day, tour.savedVenues)) served << venues.saved(*day)->key();
    }
    for (auto &venue : tour.savedVenues) {
        const QString hall = venues.hallOf(*venue);
        if (!nights.contains(hall)) continue;
        Venue booked = *venue;
        const QDate date = booked.confirmedSchedule ? booked.confirmedSchedule->date.date() : QDate();
        const bool isGivenUp = planned.contains(date) && !nights[hall].contains(date); // or a new plan would confirm it
        const bool isReady = date.isValid() && (served.contains(hall) || !planned.contains(date));
        if (isGivenUp || (hall == venue->key() && !isReady)) setNight(booked, earliest(nights[hall]));
        booked.availableDates.removeIf([&](const auto &free) { return nights[hall].contains(free.date()); });
        if (booked != *venue) venue = shared(std::move(booked));
    }
    return tour;
}
