#include "features/itinerary/domain/planning_overview_data.h"

#include "features/itinerary/domain/tour_statistics.h"
#include "features/itinerary/sample_itinerary.h"
#include "features/tours/domain/itinerary.h"

#include <gtest/gtest.h>

namespace {

const ItineraryDays days{show(2, "Past", "Hull"),        day(4, travelDay, "York"),  day(5, dayOff),
                         day(6, travelDay, "Leeds"),     show(7, "Hall", "Leeds"),   show(8, " ", ""),
                         day(9, travelDay, "Edinburgh"), day(10, promoDay, "Perth"), day(11, promoDay, "Perth")};

QStringList told(const PlanningOverviewData &data) {
    QStringList entries;
    for (const GroupedActivity &entry : data.groupedActivities) {
        const OverviewTexts texts = overviewTexts(&entry, DateFormat("d"));
        entries << texts.label.first(1) + ": " + texts.title + ": " + texts.subtitle;
    }
    return entries;
}

TEST(PlanningOverview, FoldsRunsOfEqualDaysAcrossDaysOff) {
    const auto data = PlanningOverviewData::fromItinerary(days, QDate(2026, 3, 4));
    EXPECT_EQ(told(data), QStringList({"U: 2 Travel Days: 4 - 6", "N: Hall: 7 · Leeds", "N: Venue to be decided: 8",
                                       "U: Travel Day: 9 · Edinburgh", "U: 2x Promo Day: 10 - 11"}));
    EXPECT_EQ(data.nextShow(), 1);
    EXPECT_EQ(data.unconfirmedUpcomingShows, 2);
    EXPECT_EQ(confirmationsNeeded(2), "2 upcoming shows need confirmation.");
    EXPECT_EQ(confirmationsNeeded(1), "1 upcoming show needs confirmation.");
}

TEST(PlanningOverview, KnowsPastShows) {
    const auto data = PlanningOverviewData::fromItinerary(days, QDate(2026, 4, 1));
    EXPECT_TRUE(data.hasShows);
    EXPECT_TRUE(data.groupedActivities.isEmpty());
    EXPECT_EQ(data.unconfirmedUpcomingShows, 0);
    EXPECT_EQ(overviewTexts(nullptr, DateFormat()).title, "No upcoming shows");
    EXPECT_FALSE(PlanningOverviewData::fromItinerary({day(1, dayOff)}, QDate(2026, 1, 1)).hasShows);
}

TEST(TourStatistics, CountsShowsAndDaysFromTwoDaysOn) {
    EXPECT_EQ(tourStatistics(days), (TourStatistics{.shows = 3, .days = 9}));
    EXPECT_EQ(tourStatistics({day(1, dayOff)}), std::nullopt);
    EXPECT_EQ(daysIn(days, Breakdown::Shows).size(), 3);
    EXPECT_EQ(daysIn(days, Breakdown::AllDays).size(), 8);
}

TEST(TourStatistics, MonthsRunOnButNotToAMistypedYear) {
    const auto on = [](int year, int month) { return shared(ItineraryItem{.date = DateTime(QDate(year, month, 9))}); };
    const auto months = monthsOf(daysByDate({on(2026, 11), on(2027, 3), on(9026, 3)}));
    ASSERT_EQ(months.size(), 6);
    EXPECT_EQ(months[0], QDate(2026, 11, 1));
    EXPECT_EQ(months[4], QDate(2027, 3, 1));
    EXPECT_EQ(months[5], QDate(9026, 3, 1));
}

} // namespace
