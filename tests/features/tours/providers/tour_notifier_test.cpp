#include "features/tours/providers/tour_notifier.h"

#include "features/tours/presentation/tour_text.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/scope_fixture.h"

using namespace local_service;

namespace {

class TourNotifierTest : public ScopeFixture {
protected:
    TourNotifierTest() {
        signIn(secondOwnerEmail);
        tourId = resultOf(repository()->createTour(userId(), {{"name", "North"}, {"color", ""}}))->id;
        scope.watch(tourProvider(tourId), &watcher, [](const auto &) {});
        EXPECT_TRUE(runUntil([this] { return scope.read(tourProvider(tourId)).hasValue(); }));
    }
    QString userId() { return scope.read(signedInUserIdProvider); }
    std::shared_ptr<TourRepository> repository() { return scope.read(tourRepositoryProvider); }
    TourNotifier &notifier() { return scope.notifier(tourProvider(tourId)); }
    QString shownColor() { return scope.read(tourProvider(tourId)).value()->color; }
    QString storedColor() { return resultOf(repository()->getTour(userId(), tourId))->color; }
    static TourNotifier::Change adding(const QString &letter) {
        return [letter](Tour tour) { return tour.color += letter, tour; };
    }
    void refuseWrites(bool on) {
        const QString folder = repository()->getToursDirectory(userId()) + "/" + tourId;
        if (on) {
            ASSERT_TRUE(QDir().rename(folder, folder + ".away"));
            ASSERT_TRUE(QFile(folder).open(QIODevice::WriteOnly)); // a file in its place
        } else {
            ASSERT_TRUE(QFile::remove(folder) && QDir().rename(folder + ".away", folder));
        }
    }
    QObject watcher;
    QString tourId;
};

TEST_F(TourNotifierTest, ChangesAreShownAtOnceAndEachOnlyOnce) {
    QStringList shown;
    scope.listen(tourProvider(tourId), &watcher, [&](const auto &, const auto &now) { shown << now.value()->color; });
    const auto first = notifier().change(adding("a"));
    const auto second = notifier().change(adding("b"));
    EXPECT_EQ(shownColor(), "ab");
    resultOf(first);
    resultOf(second);
    EXPECT_EQ(storedColor(), "ab");
    shown.removeDuplicates();
    EXPECT_EQ(shown, QStringList({"a", "ab"}));
}

TEST_F(TourNotifierTest, WhatTheDiskRefusesGoesBack) {
    refuseWrites(true);
    const auto refused = notifier().change(adding("x"));
    EXPECT_EQ(shownColor(), "x");
    const TourOutcome outcome = resultOf(refused);
    EXPECT_FALSE(outcome);
    EXPECT_TRUE(outcome.problem.startsWith("Your changes could not be saved")) << outcome.problem;
    EXPECT_EQ(shownColor(), "");
    refuseWrites(false);
}

TEST_F(TourNotifierTest, StoredTextNeverReplacesTypingAndRefusedTextStays) {
    QString shown = "-";
    TourTextKeeper keeper(scope, tourId, noteText("Set times"), [&](const QString &text) { shown = text; }, nullptr);
    EXPECT_EQ(shown, "");
    resultOf(
        notifier().change([](const Tour &tour) { return withNoteContent(tour, {.title = "Set times"}, "21:00"); }));
    ASSERT_TRUE(runUntil([&] { return shown == "21:00"; }));

    keeper.typed("22");
    resultOf(
        notifier().change([](const Tour &tour) { return withNoteContent(tour, {.title = "Set times"}, "20:00"); }));
    runPending();
    EXPECT_EQ(shown, "21:00") << "the control keeps what is typed";

    refuseWrites(true);
    keeper.store();
    EXPECT_TRUE(runUntil([&] { return keeper.hasUnstored(); }));
    refuseWrites(false);
    keeper.store();
    EXPECT_TRUE(runUntil(
        [&] { return noteText("Set times").read(*resultOf(repository()->getTour(userId(), tourId))) == "22"; }));
    EXPECT_EQ(shown, "21:00");
}

} // namespace
