#include "features/tours/domain/written_words.h"

#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

TEST(WrittenWords, AreThoseThatAreNewInTheTour) {
    const DateTime day = DateTime::utc(QDate(2027, 3, 1), QTime());
    const TourNote bus{.title = "Bus", .content = "Row 3"};
    const Venue hall{.venueName = "Blue Room", .location = "Leeds", .confirmedSchedule = shared(ShowSchedule())};
    const ItineraryItem show{.date = day, .venueName = "Blue Room", .notes = "Load in at the back"};
    const Tour before{.id = "1",
                      .name = "North",
                      .savedVenues = {shared(hall)},
                      .notes = {shared(bus)},
                      .tourPlans = {shared(TourPlan{.itinerary = {shared(show)}})}};
    EXPECT_EQ(wordsWritten(before.toMap(), before.toMap()), "");

    Tour now = before;
    now.tourManager = "Ida";
    TourNote changed = bus;
    changed.content = "Row 3<br>and 4";
    now.notes = {shared(TourNote{.title = "Ferry", .content = "<p>At <b>nine</b></p>"}), shared(changed)};
    ShowSchedule schedule = *hall.confirmedSchedule;
    schedule.riderTechnical = {"Two wedges"};
    Venue booked = hall;
    booked.confirmedSchedule = shared(schedule);
    now.savedVenues = {shared(booked)};
    TourPlan plan = *before.tourPlans.first();
    ItineraryItem priced = show;
    priced.agreedPrice = 700;
    plan.itinerary = {shared(priced)};
    now.tourPlans = {shared(plan)};

    const QString words = wordsWritten(before.toMap(), now.toMap());
    for (const char *written : {"Tour manager: Ida", "Ferry:\nAt nine", "Bus:\nRow 3\nand 4", "Blue Room:\n",
                                "Rider technical: Two wedges", "Agreed price: 700"})
        EXPECT_TRUE(words.contains(written)) << written << " in\n" << words;
    for (const char *known : {"North", "Leeds", "Load in"}) EXPECT_FALSE(words.contains(known)) << known;
}
