#include "features/workspace/presentation/lost_pages.h"

#include "app/pages.h"
#include "core/providers/last_return_provider.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/itinerary/providers/day_notices.h"
#include "features/navigation/presentation/open_page.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/providers/deleted_tours.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/work/widgets/kept_input.h"
#include "features/workspace/presentation/main_scaffold.h"
#include "features/workspace/presentation/open_tour.h"
#include "features/workspace/presentation/welcome_screen.h"
#include "support/local_installation.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

using namespace local_service;
using enum TourTab;

namespace {

// A guest works on a tour while its owner changes what he may do.
class LostPagesTest : public ScopeFixture {
protected:
    void SetUp() override {
        scope.provide(installationProvider, localInstallation(service.address()));
        owner = service.state.accountNamed(ownerEmail)->id;
        tourId = access().tours.first();
        allow({"plan", "tour_itinerary", "contracts"});
        scope.write(pageTableProvider, shared(pageTable()));
        signIn(guestEmail);
        scaffold = std::make_unique<MainScaffold>(scope);
        scaffold->resize(1400, 900);
        showActive(*scaffold);
        ASSERT_TRUE(runUntil([this] { return scope.read(lastSyncTimestampProvider).has_value(); }));
        enterAccount(scope, QString::number(owner));
        openTour(scope, tourId);
        ASSERT_TRUE(runUntil([this] { return scope.read(selectedTourProvider) && shows({Plan, Contracts}); }));
        ASSERT_TRUE(runUntil([this] { return !scope.read(selectedTourProvider)->isSummary; }));
    }

    GuestAccess &access() { return *service.state.access(owner, service.state.accountNamed(guestEmail)->id); }
    void allow(const QStringList &rights, bool isReadOnly = false) {
        JsonObject all{{"is_read_only", isReadOnly}};
        for (const auto &[key, right] : guestRights<bool>)
            all.set(key.toString(), rights.contains(key.toString().mid(int(strlen("allow_")))));
        access().rights = all;
        access().tourRights.set(tourId, all);
    }
    void comeBack() {
        clock->advance(std::chrono::minutes(2));
        scope.write(lastReturnProvider, clock->instant());
    }
    bool shows(const ShownTabs &tabs) { return scope.read(tourRightsProvider(tourId)).tabs == tabs; }
    TourTab selected() { return scope.read(selectedTabProvider(tourId)); }
    void select(TourTab tab) {
        scope.write(selectedTabIndexProvider, indexOfTab(scope.read(tourRightsProvider(tourId)).tabs, tab));
        runPending();
    }

    TextField *openForm() { // as a page of the tour does
        TextField *field = nullptr;
        const AppDialogOptions options{.badge = AppIcon::edit, .title = "Fees"};
        (void)CustomAppDialog::show<bool>(findShown<OpenTour>(*scaffold), options, [&](auto close) {
            auto *form = new QWidget;
            (new QVBoxLayout(form))->addWidget(field = new TextField({.label = "Fee"}));
            close.holdsInput([field] { return !field->text().isEmpty(); });
            keepInput(scope, close, form, "fees", {field});
            return form;
        });
        runPending();
        return field;
    }
    bool hasDialog() { return findShown<CustomAppDialog>(*scaffold); }
    bool says(const QString &text) {
        return findShown<QLabel>(*scaffold, [&](const QLabel &label) { return label.text().contains(text); });
    }
    void openPreparationAndOverview() {
        const auto tour = scope.read(selectedTourProvider);
        scope.write(showPreparationDataProvider, ShowDayData{itineraryOf(*tour).first(), tour});
        runPending();
        (void)openPage(findShown<QWidget>(*scaffold, "Back to itinerary"), AppPage::ViewTour,
                       {.scope = scope, .tourId = tourId});
        runPending();
        ASSERT_TRUE(hasDialog());
    }
    void expectToHaveLostTheTour() {
        ASSERT_TRUE(runUntil([this] { return says("You no longer have access to \"Northern Lights Tour\""); }));
        EXPECT_FALSE(hasDialog());
        EXPECT_FALSE(scope.read(showPreparationDataProvider));
        EXPECT_TRUE(findShown<WelcomeScreen>(*scaffold));
    }
    void readWhatHeWroteInADeletedTour() {
        service.state.tours.removeIf([this](const StoredTour &tour) { return tour.id == tourId; });
        resultOf(scope.notifier(tourListProvider).editTour(tourId, {{"tourManager", "Ida Berg"}}));
        clock->advance(std::chrono::seconds(5));
        ASSERT_TRUE(runUntil([this] { return says("\"Northern Lights Tour\" was deleted by its owner."); }));
        QTest::mouseClick(findShown<Button>(*scaffold, "Read It"), Qt::LeftButton);
        ASSERT_TRUE(runUntil([this] { return hasDialog(); }));
    }
    bool isInStep() { return scope.read(tourRepositoryProvider)->isInStep(scope.read(signedInUserIdProvider)); }

    std::unique_ptr<MainScaffold> scaffold;
    qint64 owner = 0;
    QString tourId;
};

} // namespace

TEST_F(LostPagesTest, WhatAGuestMayNoLongerSeeClosesAndKeepsWhatHeTyped) {
    select(Contracts);
    openForm()->setText("700");
    allow({"plan", "tour_itinerary"});
    comeBack();
    ASSERT_TRUE(runUntil([this] { return says("You may no longer see the contracts of \"Northern Lights Tour\"."); }));
    EXPECT_TRUE(says("What you had entered is kept"));
    screenshot("right-lost", *scaffold);
    EXPECT_FALSE(hasDialog());
    EXPECT_EQ(selected(), Plan);

    allow({"plan", "tour_itinerary", "contracts"});
    comeBack();
    ASSERT_TRUE(runUntil([this] { return shows({Plan, Contracts}); }));
    EXPECT_EQ(openForm()->text(), "700");
}

TEST_F(LostPagesTest, AContractThatIsBeingEditedClosesWithItsPage) {
    select(Contracts);
    ASSERT_TRUE(runUntil([this] { return findShown<Button>(*scaffold, "Edit"); }));
    QTest::mouseClick(findShown<Button>(*scaffold, "Edit"), Qt::LeftButton);
    ASSERT_TRUE(runUntil([this] { return hasDialog(); }));
    allow({"plan", "tour_itinerary"});
    comeBack();
    ASSERT_TRUE(runUntil([this] { return says("You may no longer see the contracts"); }));
    EXPECT_FALSE(hasDialog());
}

TEST_F(LostPagesTest, WhoseChangeIsRefusedOnlyLooksFromThenOn) {
    openForm();
    allow({"plan", "tour_itinerary", "contracts"}, true);
    resultOf(scope.notifier(tourListProvider).editTour(tourId, {{"tourManager", "Ida"}}));
    clock->advance(std::chrono::seconds(5));
    EXPECT_TRUE(runUntil([this] { return says("You may only look at \"Northern Lights Tour\" now."); }));
    EXPECT_FALSE(hasDialog()) << "it would change the tour";
    EXPECT_TRUE(findShown<OpenTour>(*scaffold));
}

TEST_F(LostPagesTest, TheTabStaysWhenOthersComeAndGo) {
    select(Contracts);
    allow({"tour_itinerary", "plan", "promote", "contracts"});
    comeBack();
    ASSERT_TRUE(runUntil([this] { return shows({Plan, Promote, Contracts}); }));
    EXPECT_EQ(selected(), Contracts);
    allow({"contracts"});
    comeBack();
    ASSERT_TRUE(runUntil([this] { return shows({Contracts}); }));
    EXPECT_EQ(selected(), Contracts);
}

TEST_F(LostPagesTest, WithATourItsPreparationAndOverviewClose) {
    openPreparationAndOverview();
    access().tours.removeOne(tourId);
    comeBack();
    expectToHaveLostTheTour();
}

TEST_F(LostPagesTest, SoTheyDoWithTheLastOneAndWithUnsentChanges) {
    service.fail("POST tours", {.status = 503});
    resultOf(scope.notifier(tourListProvider).editTour(tourId, {{"tourManager", "Ida"}}));
    openPreparationAndOverview();
    access().tours.clear();
    comeBack();
    expectToHaveLostTheTour();
}

TEST_F(LostPagesTest, OfADeletedTourHeKeepsWhatHeWrote) {
    readWhatHeWroteInADeletedTour();
    EXPECT_TRUE(findShown<WelcomeScreen>(*scaffold));
    screenshot("tour-deleted", *scaffold);
    QTest::mouseClick(findShown<Button>(*scaffold, "Copy"), Qt::LeftButton);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Tour manager: Ida Berg");
    QTest::mouseClick(findShown<Button>(*scaffold, "Done"), Qt::LeftButton);
    EXPECT_TRUE(runUntil([&] { return isInStep(); })) << "told only once";
}

TEST_F(LostPagesTest, WhoIsInterruptedWhileHeReadsItIsToldAgain) {
    readWhatHeWroteInADeletedTour();
    CustomAppDialog::closeAll(scaffold.get()); // as with the end of the program
    EXPECT_FALSE(runUntil([&] { return isInStep(); }, std::chrono::milliseconds(300)));
}

TEST_F(LostPagesTest, TheOfferToReadItMayOutliveThePages) { // he has signed out
    scaffold.reset();
    QWidget window;
    window.show();
    auto *pages = new QWidget(&window);
    tellOfDeletedTours(scope, pages);
    scope.write(deletedToursProvider, {{.id = tourId, .name = "North", .written = "Keys"}});
    runPending();
    delete pages;
    QTest::mouseClick(findShown<Button>(window, "Read It"), Qt::LeftButton);
    EXPECT_FALSE(findShown<CustomAppDialog>(window));
}

TEST_F(LostPagesTest, ADeniedItineraryIsShownNowhere) {
    allow({"plan", "venue_management"});
    comeBack();
    ASSERT_TRUE(runUntil([this] { return !scope.read(tourRightsProvider(tourId)).views.seesItinerary; }));
    (void)openPage(findShown<OpenTour>(*scaffold), AppPage::ViewTour, {.scope = scope, .tourId = tourId});
    runPending();
    auto *page = findShown<CustomAppDialog>(*scaffold);
    ASSERT_TRUE(page);
    EXPECT_TRUE(findShown<QLabel>(*page, "You do not have permission to view or manage the tour itinerary."));
    for (const char *hidden : {"Download Tour Plan", "Export to Google Maps"})
        EXPECT_FALSE(findShown<QAbstractButton>(*page, hidden)) << hidden;
    screenshot("itinerary-denied", *scaffold);
}

TEST_F(LostPagesTest, NobodyIsToldOfDaysThatHeMayNotSee) {
    resultOf(scope.notifier(settingsProvider).setNotificationsEnabled(true));
    followNotices(scope, scaffold.get());
    const auto areTold = [this] {
        return std::ranges::any_of(machine.notifications->scheduled, [this](const auto &each) {
            return each.second.notification.payload.startsWith("event|" + tourId);
        });
    };
    const auto follows = [&](const QStringList &rights, bool isSeen) {
        allow(rights);
        comeBack();
        return runUntil([&] {
            return scope.read(tourRightsProvider(tourId)).views.seesItinerary == isSeen && areTold() == isSeen;
        });
    };
    ASSERT_TRUE(follows({"plan", "venue_management"}, false));
    ASSERT_TRUE(follows({"plan", "tour_itinerary"}, true));
    ASSERT_TRUE(follows({"plan", "venue_management"}, false));
    ASSERT_TRUE(follows({"plan", "tour_itinerary"}, true));
    access().tours.removeOne(tourId);
    comeBack();
    EXPECT_TRUE(runUntil([&] { return !areTold(); })) << "it is no longer shared with him";
}
