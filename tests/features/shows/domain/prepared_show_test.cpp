#include "features/shows/domain/prepared_show.h"

#include "features/itinerary/sample_itinerary.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/show_sheets.h"

#include <gtest/gtest.h>

namespace {

Tour withConfirmed(Tour tour, const QList<int> &days) {
    for (const int day : days) tour = withShowConfirmed(std::move(tour), day, true);
    return tour;
}

TEST(PreparedShow, FollowsTheShowToAnotherDay) {
    const Tour tour =
        withConfirmed(sampleTour({show(1, "Hall", "Leeds"), show(2, "Club", "York"), day(3, dayOff)}), {1});
    const ItineraryItem opened = *itineraryOf(tour).first();
    EXPECT_TRUE(preparedShow(tour, opened).schedule);
    const PreparedShow moved = preparedShow(withDaysExchanged(tour, 1, 3), opened);
    EXPECT_EQ(moved.day->day, 3);
    EXPECT_TRUE(moved.schedule);
    EXPECT_FALSE(preparedShow(tour, *itineraryOf(tour)[1]).schedule) << "it isn't confirmed";
}

TEST(PreparedShow, KnowsTheOtherNightsThatShareItsSheets) {
    const Tour tour = withConfirmed(
        sampleTour({show(1, "Hall", "Leeds"), show(2, "Hall", "Leeds"), show(3, "Hall", "Leeds")}), {1, 2});
    const PreparedShow first = preparedShow(tour, *itineraryOf(tour).first());
    EXPECT_EQ(first.otherNights, QList{march(2)});
    EXPECT_EQ(preparedShow(tour, *itineraryOf(tour)[1]).schedule, first.schedule);
    EXPECT_FALSE(preparedShow(tour, *itineraryOf(tour)[2]).schedule) << "this night isn't confirmed";
}

TEST(PreparedShow, DetailsThatChangeUnderTheirLockAreOpenAgain) {
    Tour tour = withConfirmed(sampleTour({show(1, "Hall", "Leeds")}), {1});
    const QString key = tour.savedVenues.first()->key();
    const auto edited = [&key](Tour tour, const ShowEdit &edit) { return withShow(std::move(tour), key, edit); };
    tour = edited(tour, [](ShowSchedule &show) { show.status = "confirmed"; });
    const Tour withGuest = edited(tour, [](ShowSchedule &show) { show.guestList << shared(GuestEntry{.name = "Jo"}); });
    EXPECT_EQ(showAt(withGuest, key)->status, "confirmed") << "guests aren't agreed on";
    const Tour changed =
        edited(withGuest, [](ShowSchedule &show) { show.doorsTime = "20:00"; }); // typed before the lock came
    EXPECT_EQ(showAt(changed, key)->status, "draft");
    EXPECT_EQ(showAt(changed, key)->doorsTime, "20:00");
    EXPECT_EQ(reopenedShows(tour, changed), QStringList("Hall"));
    EXPECT_TRUE(reopenedShows(changed, changed).isEmpty()) << "it is told once";
}

TEST(PreparedShow, AShowThatIsNoLongerConfirmedTakesNoChange) {
    const Tour tour = withConfirmed(sampleTour({show(1, "Hall", "Leeds")}), {1});
    const QString key = tour.savedVenues.first()->key();
    const ShowEdit edit = [](ShowSchedule &show) { show.doorsTime = "19:30"; };
    EXPECT_EQ(showAt(withShow(tour, key, edit), key)->doorsTime, "19:30");
    const Tour open = withShowConfirmed(tour, 1, false);
    EXPECT_EQ(withShow(open, key, edit), open);
}

} // namespace
