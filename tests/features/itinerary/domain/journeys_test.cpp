#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/sample_itinerary.h"

#include <gtest/gtest.h>

namespace {

Shared<ItineraryItem> dayIn(int number, const QString &activity, const QString &place, const QString &summary = {}) {
    ItineraryItem item = *day(number, activity, place);
    item.summary = summary;
    return shared(std::move(item));
}

// Where each day is spent: "Leeds >York York".
QString placesOf(const Tour &tour) {
    QStringList places;
    for (const auto &day : itineraryOf(tour)) places << (day->activity == travelDay ? ">" : "") + day->locationName;
    return places.join(' ');
}

Tour threeTowns() {
    return sampleTour({show(1, "Hall", "Leeds"), dayIn(2, dayOff, "Leeds", "Rest day. See the canal."),
                       dayIn(3, travelDay, "York", "Travel to York. See the walls."), dayIn(4, dayOff, "York"),
                       show(5, "Club", "York"), dayIn(6, travelDay, "Hull"), show(7, "Barn", "Hull"),
                       dayIn(8, travelDay, "Home")});
}

TEST(Journeys, LeadToWhereTheShowsAreNow) {
    const Tour tour = threeTowns();
    ASSERT_EQ(placesOf(tour), "Leeds Leeds >York York York >Hull Hull >Home");
    const Tour moved = withDaysExchanged(tour, 1, 5);
    EXPECT_EQ(placesOf(moved), "York York >Leeds Leeds Leeds >Hull Hull >Home");
    EXPECT_EQ(itineraryOf(moved)[1]->summary, "") << "there is no canal";
    EXPECT_EQ(itineraryOf(moved)[2]->summary, "Travel to Leeds");
    EXPECT_EQ(placesOf(withDaysExchanged(tour, 6, 7)), "Leeds Leeds >York York York Hull >Hull >Home")
        << "no next show";
    EXPECT_EQ(placesOf(withDaysExchanged(tour, 3, 5)), "Leeds Leeds York York >Hull >Hull Hull >Home");
    EXPECT_EQ(placesOf(withVenueOnDay(tour, 7, {.name = "Pier", .location = "Whitby"})),
              "Leeds Leeds >York York York >Whitby Whitby >Home");
}

TEST(Journeys, ADayOffMayBeSpentWhereTheNextShowIs) {
    const Tour tour = sampleTour(
        {show(1, "Hall", "Leeds"), show(2, "Club", "York"), day(3, dayOff, "Hull"), show(4, "Barn", "Hull")});
    EXPECT_EQ(placesOf(withDaysExchanged(tour, 1, 4)), "Hull York Leeds Leeds");
}

TEST(Journeys, ADayOffThatBecomesAShowIsOne) {
    const Tour tour = withVenueOnDay(threeTowns(), 4, {.name = "Pier", .location = "Whitby"});
    EXPECT_EQ(placesOf(tour), "Leeds Leeds >Whitby Whitby York >Hull Hull >Home");
    const Tour two = withVenueOnDay(withVenueOnDay(threeTowns(), 1, {.name = "Pier", .location = "Whitby"}), 2,
                                    {.name = "Hall", .location = "Leeds"});
    EXPECT_EQ(placesOf(two), "Whitby Leeds >York York York >Hull Hull >Home");
}

TEST(Journeys, OneThatLeadsNowhereIsMended) {
    const Tour tour = sampleTour({show(1, "Hall", "Leeds"), day(2, travelDay, "Leeds"), show(3, "Club", "York"),
                                  day(4, travelDay, "Hull"), show(5, "Barn", "Hull")});
    EXPECT_EQ(placesOf(withDaysExchanged(tour, 3, 5)), "Leeds >Hull Hull >York York");
    EXPECT_EQ(placesOf(withVenueOnDay(tour, 5, {.name = "Pier", .location = "Whitby"})),
              "Leeds >Leeds York >Whitby Whitby")
        << "where nothing has changed it stays as it is";
}

TEST(Journeys, AreAsBeforeWhenAChangeIsTakenBack) {
    const Tour tour = threeTowns();
    const ItineraryDays days = itineraryOf(tour);
    EXPECT_EQ(placesOf(withExchangeTakenBack(withDaysExchanged(tour, 1, 5), 1, 5, days)), placesOf(tour));
    const auto isAsBefore = [&days](const Tour &tour) {
        return std::ranges::equal(itineraryOf(tour), days, [](const auto &a, const auto &b) { return *a == *b; });
    };
    EXPECT_TRUE(isAsBefore(withExchangeTakenBack(withDaysExchanged(tour, 1, 5), 1, 5, days)));
    const Tour replaced = withVenueOnDay(tour, 5, {.name = "Pier", .location = "Whitby"});
    EXPECT_FALSE(isAsBefore(replaced));
    EXPECT_TRUE(isAsBefore(withDayBack(replaced, 5, tour, replaced)));
}

} // namespace
