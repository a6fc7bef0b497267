#include "features/shows/domain/prepared_show.h"

#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

namespace {

Shared<ItineraryItem> latestOf(const ItineraryItem &opened, ItineraryDays days) {
    const QString place = nameAndPlace(opened.venueName, opened.locationName);
    days.removeIf([&place](const auto &day) {
        return !isShow(*day) || nameAndPlace(day->venueName, day->locationName) != place;
    });
    if (const auto same = dayNumbered(days, opened.day)) return same;
    return days.isEmpty() ? shared(opened) : days.first();
}

} // namespace

PreparedShow preparedShow(const Tour &tour, const ItineraryItem &opened) {
    const ItineraryDays days = itineraryOf(tour);
    const DayVenues venues(tour);
    PreparedShow show{.day = latestOf(opened, days)};
    show.isPlanned = days.contains(show.day);
    show.venue = venues.saved(*show.day);
    if (!show.venue || !show.day->confirmed) return show;
    show.schedule = show.venue->confirmedSchedule;
    for (const auto &day : days)
        if (isConfirmedShow(*day) && day->day != show.day->day && venues.saved(*day) == show.venue)
            show.otherNights << day->date;
    return show;
}

Shared<ShowSchedule> showAt(const Tour &tour, const QString &venueKey) {
    for (const auto &venue : tour.savedVenues)
        if (venue->key() == venueKey && venue->confirmedSchedule) return venue->confirmedSchedule;
    return nullptr;
}

Tour withShow(Tour tour, const QString &venueKey, const ShowEdit &edit) {
    for (auto &venue : tour.savedVenues) {
        if (venue->key() != venueKey || !venue->confirmedSchedule) continue;
        ShowSchedule show = *venue->confirmedSchedule;
        edit(show);
        reopenIfChanged(show, *venue->confirmedSchedule);
        if (show == *venue->confirmedSchedule) break;
        Venue changed = *venue;
        changed.confirmedSchedule = shared(std::move(show));
        venue = shared(std::move(changed));
        break;
    }
    return tour;
}
