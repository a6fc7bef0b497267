#include "features/tour_overview/domain/day_details.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

ItineraryItem day(const QString &activity, const QString &venue, const QString &place) {
    return {.date = DateTime(QDate(2026, 3, 1)), .activity = activity, .venueName = venue, .locationName = place};
}

Tour tourOf(const QList<ItineraryItem> &items) {
    TourPlan plan;
    for (const ItineraryItem &item : items) plan.itinerary << shared(item);
    return {.tourPlans = {shared(plan)}};
}

TEST(DayDetails, ARowSaysWhatIsMissing) {
    const auto absence = [](const QString &activity) { return listedDay(day(activity, "", ""), {}).absence; };
    EXPECT_EQ(absence("Show Day"), "No venue");
    EXPECT_EQ(absence("Travel Day"), "In transit");
    EXPECT_EQ(absence("Day Off"), "TBA");
    EXPECT_EQ(listedDay(day("Travel Day", "", "Berlin -> Hamburg"), {}).stations, (QStringList{"Berlin", "Hamburg"}));
}

TEST(DayDetails, ATravelDayIsNamedByItsPositionEvenBesideAnAlikeOne) {
    const ItineraryItem toHamburg = day("Travel Day", "", "Hamburg, Germany");
    const Tour tour = tourOf({toHamburg, day("Show Day", "Hall", "Berlin, Germany"), toHamburg, toHamburg,
                              day("Travel Day", "", "Paris, France")});
    const auto title = [&tour](int position) { return detailsOf(tour, position, {}).title; };
    EXPECT_EQ(title(0), "Hamburg, Germany");
    EXPECT_EQ(title(1), "Hall");
    EXPECT_EQ(title(2), "Berlin - Hamburg, Germany");
    EXPECT_EQ(title(3), "Hamburg, Germany");
    EXPECT_EQ(title(4), "Hamburg, Germany - Paris, France");
    EXPECT_EQ(title(5), "");
}

TEST(DayDetails, AConfirmedShowHasItsSchedule) {
    ItineraryItem show = day("Show Day", "Hall", "Leeds");
    show.confirmed = true;
    Tour tour = tourOf({show});
    EXPECT_TRUE(detailsOf(tour, 0, {}).isConfirmed);
    EXPECT_TRUE(detailsOf(tour, 0, {}).schedule.isEmpty());
    const ShowSchedule schedule{.doorsTime = "19:00", .notes = "Ring twice"};
    tour.savedVenues = {shared(Venue{.venueName = "Hall", .location = "Leeds", .confirmedSchedule = shared(schedule)})};
    EXPECT_EQ(detailsOf(tour, 0, {}).schedule,
              (QList<ScheduleSection>{{"Show Day Schedule", {{"Doors", "19:00"}}},
                                      {"Logistics & Notes", {{"Notes", "Ring twice", true}}}}));
}

} // namespace
