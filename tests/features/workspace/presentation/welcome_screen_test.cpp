#include "features/workspace/presentation/welcome_screen.h"

#include "app/pages.h"
#include "core/widgets/button.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/cut_controls.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtWidgets>

using namespace local_service;

namespace {

class WelcomeScreenTest : public ScopeFixture {
protected:
    void show() {
        screen = std::make_unique<WelcomeScreen>(scope);
        screen->resize(1000, 900);
        screen->show();
        runPending();
    }
    void showToursOf(const QString &email) {
        scope.write(pageTableProvider, shared(pageTable()));
        (void)scope.read(tourListProvider); // follows the user from now on
        signIn(email);
        ASSERT_TRUE(runUntil([this] { return hasWholeTours() && scope.read(settingsProvider).hasValue(); }));
        show();
    }
    bool hasWholeTours() { // after a sign-in they come one after the other
        clock->advance(std::chrono::seconds(1));
        const TourRefs tours = scope.read(tourListProvider).value();
        return !tours.isEmpty() && std::ranges::none_of(tours, [](const auto &tour) { return tour->isSummary; });
    }
    bool says(const QString &text) const { return findShown<QLabel>(*screen, text); }
    void picture(const QString &name) {
        screenshot(name, *screen, {{400, 900}, {800, 1000}, {1400, 1200}, {4000, 1500}});
    }
    AppTapArea *card(const QString &name) const {
        for (auto *area : screen->findChildren<AppTapArea *>())
            if (area->accessibleName().startsWith(name)) return area;
        return nullptr;
    }
    QAbstractButton *button(const QString &label) const { return findShown<QAbstractButton>(*screen, label); }

    std::unique_ptr<WelcomeScreen> screen;
};

TEST_F(WelcomeScreenTest, ACardOpensItsTourAndAContractItsTab) {
    showToursOf(ownerEmail);
    EXPECT_TRUE(says("Welcome back, Mara Lindqvist"));
    picture("dashboard");
    screen->resize(400, 900);
    runPending();
    EXPECT_EQ(cutControls(*screen), QStringList());

    scope.write(selectedTabIndexProvider, 3);
    scope.write(settingsScreenVisibleProvider, true);
    ASSERT_TRUE(card("Northern Lights Tour"));
    card("Northern Lights Tour")->click();
    const QString id = scope.read(activeTourIdProvider);
    EXPECT_NE(id, "");
    EXPECT_EQ(scope.read(selectedTourIdProvider), id);
    EXPECT_EQ(scope.read(selectedTabIndexProvider), 0);
    EXPECT_FALSE(scope.read(settingsScreenVisibleProvider));

    for (auto *area : screen->findChildren<AppTapArea *>())
        if (area->accessibleName().endsWith("Outstanding")) area->click();
    EXPECT_EQ(scope.read(selectedTabIndexProvider), 3);
}

TEST_F(WelcomeScreenTest, TheTabKeyGoesThroughTheCardsAsTheyStand) {
    showToursOf(ownerEmail);
    const TourRefs tours = scope.read(tourListProvider).value();
    scope.provide(tourListProvider, AsyncValue<TourRefs>::loaded({})); // they arrive one by one
    runPending();
    for (qsizetype count = 1; count <= tours.size(); ++count) {
        scope.provide(tourListProvider, AsyncValue<TourRefs>::loaded(tours.first(count)));
        runPending();
    }
    QList<QPoint> places;
    QWidget *const link = button("View All");
    for (QWidget *each = link->nextInFocusChain(); each != link; each = each->nextInFocusChain())
        if (auto *area = qobject_cast<AppTapArea *>(each)) places << area->mapTo(screen.get(), QPoint());
    EXPECT_GT(places.size(), 8);
    EXPECT_TRUE(std::ranges::is_sorted(places, {}, [](QPoint place) { return std::pair(place.y(), place.x()); }));
}

TEST_F(WelcomeScreenTest, ACardStaysWhileItsTourChanges) {
    showToursOf(ownerEmail);
    AppTapArea *const before = card("Northern Lights Tour");
    before->setFocus();
    for (const auto &tour : scope.read(tourListProvider).value())
        if (tour->name == "Northern Lights Tour")
            resultOf(scope.notifier(tourListProvider).editTour(tour->id, {{"name", "Southern Lights Tour"}}));
    runPending();
    EXPECT_EQ(card("Southern Lights Tour"), before);
}

TEST_F(WelcomeScreenTest, FollowsAGuestIntoTheWorkspaceOfHisMainAccount) {
    (void)scope.read(tourListProvider);
    signIn(guestEmail);
    show();
    enterAccount(scope, scope.read(signedInUserProvider)->mainAccounts.value(0).id);
    ASSERT_TRUE(runUntil([this] { return hasWholeTours() && card("Northern Lights Tour"); }));
    runPending();
    EXPECT_EQ(cutControls(*screen), QStringList());
    picture("dashboard-guest");
}

TEST_F(WelcomeScreenTest, LeadsToTheFirstTour) {
    scope.provide(tourListProvider, AsyncValue<TourRefs>::loaded({}));
    signIn(ownerEmail);
    show();
    picture("dashboard-first-tour");
    EXPECT_TRUE(says("Welcome to Velquarin"));
}

TEST_F(WelcomeScreenTest, TellsAGuestWhereHisToursAreWhileTheirListIsClosed) {
    signInAndSync(newGuestEmail);
    show();
    const QString hint =
        "You are a guest of Mara Lindqvist. To see their tours, press the account button at the top right.";
    EXPECT_FALSE(says(hint)) << "the sidebar has it";
    screen->resize(400, 900);
    runPending();
    EXPECT_TRUE(says(hint));
    picture("dashboard-new-guest");
    enterAccount(scope, scope.read(signedInUserProvider)->mainAccounts.value(0).id);
    runPending();
    EXPECT_FALSE(says(hint));
}

TEST_F(WelcomeScreenTest, ToursThatCannotBeLoadedCanBeAskedForAgain) {
    const QString reason = "Your tours can't be stored on this computer, so not all of them are shown:\n"
                           "/home/mara/Documents/tours/7: it can't be made";
    scope.provide(tourListProvider, AsyncValue<TourRefs>::failed(reason));
    show();
    EXPECT_TRUE(says("Unable to load your tours") && says(reason));
    picture("dashboard-failed");
    ASSERT_TRUE(button("Try again"));
    button("Try again")->click();
}

} // namespace
