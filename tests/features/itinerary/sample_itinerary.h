#pragma once
// A tour through March 2026 for tests of the itinerary:
//     const Tour tour = sampleTour({show(1, "Blue Room", "Leeds, UK"), day(2, travelDay, "York, UK")});
// Its saved venues are those of its shows, each once.
#include "features/itinerary/domain/itinerary_changes.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

inline DateTime march(int day) { return DateTime(QDate(2026, 3, day)); }

inline Shared<ItineraryItem> day(int number, const QString &activity, const QString &place = {}) {
    return shared(ItineraryItem{.day = number, .date = march(number), .activity = activity, .locationName = place});
}
inline Shared<ItineraryItem> show(int number, const QString &venue, const QString &place) {
    return shared(ItineraryItem{
        .day = number, .date = march(number), .activity = showDay, .venueName = venue, .locationName = place});
}

inline Tour sampleTour(const ItineraryDays &days) {
    Tour tour{.id = "tour_1", .startDate = march(1), .endDate = march(31)};
    QStringList names;
    for (const auto &day : days) {
        if (day->venueName.isEmpty() || names.contains(day->venueName)) continue;
        names << day->venueName;
        tour.savedVenues << shared(Venue{.venueName = day->venueName, .location = day->locationName});
    }
    tour.tourPlans = {shared(TourPlan{.itinerary = days, .createdAt = DateTime(QDate(2026, 1, 1))})};
    return tour;
}

inline const Venue &venueNamed(const Tour &tour, const QString &name) {
    return **std::ranges::find(tour.savedVenues, name, [](const auto &venue) { return venue->venueName; });
}

// What a venue says of its dates: "show 5, free 3 9"
inline QString datesOf(const Tour &tour, const QString &venueName) {
    const Venue &venue = venueNamed(tour, venueName);
    QString text =
        venue.confirmedSchedule ? "show " + QString::number(venue.confirmedSchedule->date.date().day()) : "no show";
    if (!venue.availableDates.isEmpty()) text += ", free";
    for (const DateTime &date : venue.availableDates) text += " " + QString::number(date.date().day());
    return text;
}

// The shows of the itinerary by the day of the month, with a mark on confirmed ones: "1 Blue Room! 3 Hall"
inline QString showsOf(const Tour &tour) {
    QStringList shows;
    for (const auto &day : itineraryOf(tour))
        if (isShow(*day))
            shows << QString("%1 %2%3").arg(day->date.date().day()).arg(day->venueName, day->confirmed ? "!" : "");
    return shows.join(' ');
}
