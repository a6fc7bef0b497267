#include "features/tours/domain/booked_shows.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_names.h"

namespace {

// One machine may have taken the show off its day while its fee was typed on another.
void dropStrayFees(QList<Shared<ItineraryItem>> &days) {
    for (auto &day : days) {
        if (isShow(*day)) continue;
        ItineraryItem free = *day;
        dropFee(free);
        if (free != *day) day = shared(std::move(free));
    }
}

void exchange(Shared<ItineraryItem> &a, Shared<ItineraryItem> &b) {
    const ItineraryItem first = *a, second = *b;
    a = shared(movedTo(second, first));
    b = shared(movedTo(first, second));
}

ItineraryItem showAt(const Venue &venue, ItineraryItem day) {
    day.activity = showDay;
    day.venueName = venue.venueName;
    day.locationName = venue.location;
    day.summary.clear();
    return day;
}

// As one of the others still knows it, with its fee.
ItineraryItem showAgain(const Venue &venue, const ItineraryItem &day, const Records<TourPlan> &others) {
    for (const auto &plan : others)
        for (const auto &known : plan->itinerary)
            if (isShow(*known) && known->agreedPrice && isAt(*known, venue)) return movedTo(*known, day);
    return showAt(venue, day);
}

// Where the date is planned, it is for something else.
bool isGivenUp(const Venue &venue, QDate date, ItineraryDays planned) {
    planned.removeIf([date](const auto &day) { return day->date.date() != date; });
    const auto isItsShow = [&venue](const auto &day) { return isShow(*day) && isAt(*day, venue); };
    return !planned.isEmpty() && std::ranges::none_of(planned, isItsShow);
}

// Where the venue's show is: on the day of its schedule, else where it was moved since. In a plan that doesn't know of the
// booking it gets its day, unless another show is there and this one has no other to give. None when the plan has no room,
// or when the show was given up: what was prepared for it waits with its venue.
Shared<ItineraryItem> *bookedDay(QList<Shared<ItineraryItem>> &days, const Venue &venue,
                                 const Records<TourPlan> &others, const ItineraryDays &planned) {
    const QDate date = venue.confirmedSchedule->date.date();
    Shared<ItineraryItem> *confirmed = nullptr, *open = nullptr;
    for (auto &day : days) {
        if (!isShow(*day) || !isAt(*day, venue)) continue;
        if (day->date.date() == date) return &day;
        (day->confirmed ? confirmed : open) = &day;
    }
    const qsizetype place = placeForShow(days, date);
    if (confirmed || place < 0 || isGivenUp(venue, date, planned)) return confirmed;
    auto *onDate = &days[place];
    if (open)
        exchange(*onDate, *open);
    else if (!isShow(**onDate))
        *onDate = shared(showAgain(venue, **onDate, others));
    else
        return nullptr;
    return onDate;
}

ItineraryItem confirmedDay(ItineraryItem day) {
    day.confirmed = true;
    return day;
}

Venue playedOn(Venue venue, const DateTime &date, const QList<Shared<ItineraryItem>> &days) {
    if (venue.confirmedSchedule->date.date() != date.date()) {
        ShowSchedule schedule = *venue.confirmedSchedule;
        schedule.date = date;
        venue.confirmedSchedule = shared(std::move(schedule));
    }
    for (const auto &day : days)
        if (isShow(*day) && day->confirmed && isAt(*day, venue))
            venue.availableDates.removeIf([&day](const auto &free) { return free.date() == day->date.date(); });
    return venue;
}

} // namespace

Tour withShowsAsBooked(Tour joined, const Records<TourPlan> &mine, const Records<TourPlan> &theirs) {
    if (joined.tourPlans.isEmpty()) return joined;
    const Records<TourPlan> others = mine + theirs;
    ItineraryDays planned;
    for (const auto &inUse : {currentPlan(mine), currentPlan(theirs)})
        if (inUse) planned << inUse->itinerary;
    TourPlan plan = *joined.tourPlans.last();
    dropStrayFees(plan.itinerary);
    QHash<QString, DateTime> confirmed; // the first night at each place
    for (const auto &day : std::as_const(plan.itinerary))
        if (const QString place = nameAndPlace(day->venueName, day->locationName); isShow(*day) && day->confirmed)
            if (!confirmed.contains(place)) confirmed.insert(place, day->date);

    for (auto &venue : joined.savedVenues) {
        Venue booked = *venue;
        if (venue->confirmedSchedule) {
            const auto day = bookedDay(plan.itinerary, *venue, others, planned);
            if (!day) continue;
            if (!(*day)->confirmed) *day = shared(confirmedDay(**day));
            booked = playedOn(std::move(booked), (*day)->date, plan.itinerary);
        } else if (const auto night = confirmed.take(nameAndPlace(venue->venueName, venue->location));
                   night != DateTime()) {
            booked.confirmedSchedule = shared(ShowSchedule{.date = night});
            booked = playedOn(std::move(booked), night, plan.itinerary);
        }
        if (booked != *venue) venue = shared(std::move(booked));
    }
    if (plan != *joined.tourPlans.last()) joined.tourPlans.last() = shared(std::move(plan));
    return joined;
}
