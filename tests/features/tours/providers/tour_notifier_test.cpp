#include "features/tours/providers/tour_notifier.h"

#include "support/open_tour.h"

namespace {

class TourNotifierTest : public TourFixture {
protected:
    static TourNotifier::Change adding(const QString &letter) {
        return [letter](Tour tour) { return tour.color += letter, tour; };
    }
};

TEST_F(TourNotifierTest, ChangesAreShownAtOnceAndEachOnlyOnce) {
    QStringList colors;
    scope.listen(tourProvider(tourId), &screen, [&](const auto &, const auto &now) { colors << now.value()->color; });
    const auto first = notifier().change(adding("a"));
    const auto second = notifier().change(adding("b"));
    EXPECT_EQ(shown()->color, "ab");
    resultOf(first);
    resultOf(second);
    EXPECT_EQ(stored()->color, "ab");
    colors.removeDuplicates();
    EXPECT_EQ(colors, QStringList({"a", "ab"}));
}

TEST_F(TourNotifierTest, WhatAnotherMachineStoredArrivesWhenTheTourIsOpened) {
    const QString other = resultOf(repository()->createTour(userId(), {{"name", "South"}}))->id;
    resultOf(repository()->syncToCloud(userId(), other));
    service.state.tour(other)->document.set("color", "blue");
    scope.watch(tourProvider(other), &screen, [](const auto &) {});
    EXPECT_TRUE(runUntil([&] {
        const auto tour = scope.read(tourProvider(other));
        return tour.hasValue() && (*tour.data)->color == "blue";
    }));
}

TEST_F(TourNotifierTest, WhatTheDiskRefusesGoesBack) {
    refuseWrites(true);
    const auto refused = notifier().change(adding("x"));
    EXPECT_EQ(shown()->color, "x");
    const TourOutcome outcome = resultOf(refused);
    EXPECT_FALSE(outcome);
    EXPECT_TRUE(outcome.problem.startsWith("Your changes could not be saved")) << outcome.problem;
    EXPECT_EQ(shown()->color, "");
    refuseWrites(false);
}

} // namespace
