#include "features/itinerary/domain/plan_changes.h"

#include "core/values/stable_sort.h"
#include "features/itinerary/domain/day_venues.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

namespace {

QDate bookedDate(const Shared<Venue> &venue) {
    return venue && venue->confirmedSchedule ? venue->confirmedSchedule->date.date() : QDate();
}

// A schedule serves all nights at its venue, as long as its own is among them.
ItineraryDays confirmedAsBooked(ItineraryDays days, const DayVenues &venues) {
    QSet<QString> bookedVenues;
    for (const auto &day : std::as_const(days)) {
        const auto venue = venues.saved(*day);
        if (isShow(*day) && bookedDate(venue) == day->date.date()) bookedVenues << venue->key();
    }
    for (auto &day : days) {
        const auto venue = venues.saved(*day);
        const bool isBooked = isShow(*day) && venue && bookedVenues.contains(venue->key()) &&
                              (day->confirmed || bookedDate(venue) == day->date.date());
        if (day->confirmed == isBooked) continue;
        ItineraryItem changed = *day;
        changed.confirmed = isBooked;
        day = shared(std::move(changed));
    }
    return days;
}

bool isWithin(const Tour &tour, QDate date) {
    return tour.startDate && tour.endDate && tour.startDate->date() <= date && date <= tour.endDate->date();
}

ItineraryDays bookedShows(const Tour &tour) {
    ItineraryDays shows = itineraryOf(tour);
    shows.removeIf([](const auto &day) { return !isConfirmedShow(*day); });
    for (const auto &venue : tour.savedVenues) {
        const QDate date = bookedDate(venue);
        const auto isKnown = [&](const auto &show) { return isAt(*show, *venue); };
        if (!date.isValid() || !isWithin(tour, date) || std::ranges::any_of(shows, isKnown)) continue;
        shows << shared(ItineraryItem{.date = DateTime(date),
                                      .activity = showDay,
                                      .venueName = venue->venueName,
                                      .locationName = venue->location,
                                      .confirmed = true});
    }
    return shows;
}

void putOn(Shared<ItineraryItem> &place, ItineraryItem content) {
    content.day = place->day;
    content.date = place->date;
    place = shared(std::move(content));
}

ItineraryDays withBooked(ItineraryDays days, const ItineraryDays &booked) {
    QSet<QDate> taken;
    for (const auto &show : booked) taken << show->date.date();
    for (const auto &show : booked) {
        const auto isItsDate = [&](const auto &day) {
            return day->date.date() == show->date.date() && !day->confirmed; // two shows may be on one date
        };
        const auto isItsVenue = [&](const auto &day) {
            return day->venueName == show->venueName && day->locationName == show->locationName &&
                   !taken.contains(day->date.date());
        };
        const auto place = std::ranges::find_if(days, isItsDate);
        if (place == days.end()) {
            days << show;
            continue;
        }
        const auto elsewhere = std::ranges::find_if(days, isItsVenue);
        if (elsewhere != days.end()) putOn(*elsewhere, **place);
        putOn(*place, *show);
    }
    stableSort(days, [](const auto &a, const auto &b) { return a->date.date() < b->date.date(); });
    return numberedDays(days);
}

} // namespace

Tour withPlanInUse(Tour tour, const DateTime &madeAt) {
    auto &plans = tour.tourPlans;
    const auto isChosen = [&madeAt](const auto &plan) { return plan->createdAt.isSameMoment(madeAt); };
    const auto chosen = std::ranges::find_if(plans, isChosen);
    if (chosen == plans.end() || chosen + 1 == plans.end()) return tour;
    std::rotate(chosen, chosen + 1, plans.end());

    TourPlan plan = *plans.last();
    plan.itinerary = confirmedAsBooked(plan.itinerary, DayVenues(tour));
    if (plan != *plans.last()) plans.last() = shared(std::move(plan));
    return tour;
}

Tour withNewPlan(Tour tour, TourPlan plan) {
    for (auto &day : plan.itinerary) {
        ItineraryItem open = *day;
        open.confirmed = false;
        day = shared(std::move(open));
    }
    plan.itinerary = withBooked(std::move(plan.itinerary), bookedShows(tour));
    tour.tourPlans << shared(std::move(plan));
    return tour;
}
