#include "features/tours/providers/tour_notifier.h"

#include "app/return_watch.h"
#include "support/open_tour.h"

#include <QTest>

using namespace std::chrono_literals;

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

TEST_F(TourNotifierTest, WhatAnotherMachineStoredArrivesWhenTheUserComesBackAfterAPause) {
    resultOf(repository()->syncToCloud(userId(), tourId));
    watch(tourProvider(tourId));
    clock->advance(15s); // the upload is looked at once more
    ASSERT_FALSE(runUntil([] { return false; }, 200ms));
    ReturnWatch returns(scope, &screen);
    QWidget page;
    const auto showsAfter = [&](std::chrono::seconds pause, const QString &color,
                                std::chrono::milliseconds wait = 10s) {
        service.state.tour(tourId)->document.set("color", color);
        clock->advance(pause);
        QTest::keyClick(&page, Qt::Key_Down);
        return runUntil([&] { return shown()->color == color; }, wait);
    };
    EXPECT_TRUE(showsAfter(1min, "blue"));
    EXPECT_FALSE(showsAfter(5s, "red", 200ms));
    EXPECT_TRUE(showsAfter(2min, "green"));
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
