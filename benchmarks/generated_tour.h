#pragma once
// A tour of realistic size: every tenth venue has a confirmed show with its sheets. 2,000 venues make about 4 MB.
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"

inline ShowSchedule generatedShow(int number) {
    ShowSchedule show{.date = DateTime(QDate(2026, 3, 1).addDays(number)), .doorsTime = "19:00", .curfewTime = "23:00"};
    show.parkingInfo = "Load in through the yard behind the house, ring twice.";
    for (int i = 0; i < 10; ++i) {
        show.guestList.append(shared(GuestEntry{.name = "Guest " + QString::number(i), .plusOnes = i % 3}));
        show.setlist.append(shared(SetlistSong{.title = "Song " + QString::number(i), .duration = "3:20"}));
        show.inputList.append(shared(InputListChannel{.channelNumber = i + 1, .instrument = "Bass", .micOrDI = "DI"}));
    }
    return show;
}

inline Venue generatedVenue(int number) {
    const QString n = QString::number(number);
    Venue venue{
        .venueName = "The Blue Room " + n,
        .location = "Leeds",
        .streetAddress = n + " Market Lane, Leeds LS1 4AB, United Kingdom",
        .venueId = QString::number(100'000 + number),
        .artists = {"The Night Owls", "Ann Lee & the Others", "Zwölf Töne"},
        .mentionCount = number % 7,
        .capacity = "350",
        .latitude = "53.8008",
        .longitude = "-1.5491",
        .contactFirstName = "Ann",
        .contactLastName = "Lee",
        .contactEmail = "booking" + n + "@blueroom.example",
        .contactPhone = "+44 113 496 0000",
        .website = "https://blueroom.example/" + n,
        .about =
            "An independent music venue in an old wool store, with two floors, a garden and a kitchen. Since 1987 it "
            "has put on folk, jazz and everything that is loud, five nights a week.\nThe stage is 6 by 4 metres.",
        .venueType = "Music Venue, Bar",
        .country = "United Kingdom",
        .relativeScore = 0.5 + number % 50,
        .venueTier = "B",
    };
    for (int day = 0; day < 8; ++day) venue.availableDates.append(DateTime(QDate(2026, 3, 1).addDays(day)));
    if (number % 10 == 0) venue.confirmedSchedule = shared(generatedShow(number / 10));
    return venue;
}

inline Tour generatedTour(int venues) {
    Tour tour{.id = "tour_1760000000000", .name = "Summer", .artist = "The Night Owls"};
    for (int i = 0; i < venues; ++i)
        (i % 4 == 0 ? tour.savedVenues : tour.discoveredVenues).append(shared(generatedVenue(i)));
    return tour;
}

// 365 days at a fifth of the venues.
inline Tour yearOfShows(int venues) {
    Tour tour = generatedTour(0);
    TourPlan plan;
    for (int i = 0; i < venues; ++i) tour.savedVenues << shared(generatedVenue(i));
    for (int i = 0; i < 365; ++i) {
        const Venue &venue = *tour.savedVenues[i * 5 % venues];
        const bool isShow = i % 3 != 2;
        plan.itinerary << shared(ItineraryItem{.day = i + 1,
                                               .date = DateTime(QDate(2026, 3, 1).addDays(i)),
                                               .activity = isShow ? "Show Day" : "Travel Day",
                                               .venueName = isShow ? venue.venueName : QString(),
                                               .locationName = venue.location,
                                               .summary = "Short drive; load in through the yard.",
                                               .confirmed = isShow && venue.confirmedSchedule});
    }
    tour.tourPlans = {shared(plan)};
    return tour;
}
