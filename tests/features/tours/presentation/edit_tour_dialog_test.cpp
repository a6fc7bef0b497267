#include "features/tours/presentation/edit_tour_dialog.h"

#include "core/theme/apply_theme.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/hold_to_confirm_button.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/presentation/tour_dates_field.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/dialog_fixture.h"

using namespace local_service;

namespace {

class EditTourTest : public DialogFixture {
protected:
    void open() {
        signInAndSync(ownerEmail);
        ASSERT_TRUE(tour()->isSummary) << "it is loaded first, or its other dates would be lost";
        closed = EditTourDialog::show(scope, &window, tour());
        ASSERT_TRUE(runUntil([this] { return button("Save Changes"); }));
    }
    TourRefs tours() { return scope.read(tourListProvider).value(); }
    Shared<Tour> tour() { return tours().first(); }

    std::optional<Task<>> closed;
};

TEST_F(EditTourTest, SavesWhatWasChanged) {
    open();
    const Shared<Tour> before = tour();
    screenshot("edit-tour", window, {{1000, 900}, {400, 900}});
    type("Tour Manager", "Ida Strand");
    findShown<QAbstractButton>(window, "Purple")->click();
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    EXPECT_EQ(tour()->tourManager, "Ida Strand");
    EXPECT_EQ(tour()->color, "purple");
    EXPECT_EQ(tour()->startDate->date(), before->startDate->date());
    EXPECT_EQ(tour()->tourPlans, before->tourPlans);
}

TEST_F(EditTourTest, FitsIntoANarrowWindowWithTextsTwiceAsLarge) {
    AppTheme theme = AppTheme::light();
    theme.textScale = 2;
    applyTheme(theme);
    open();
    window.resize(400, 600);
    runPending();
    EXPECT_TRUE(isInReach(*button("Rules")));
    EXPECT_TRUE(isInReach(*button("Save Changes")));
    screenshot("edit-tour-large", window, {{400, 600}});
    applyTheme(AppTheme::light());
}

TEST_F(EditTourTest, WhatWasEnteredOutlastsTheProgram) {
    open();
    type("Tour Manager", "Ida Strand");
    press("Specific");
    findShown<QAbstractButton>(window, "Purple")->click();
    CustomAppDialog::closeAll(&window); // as the end of the program does
    runPending();
    closed = EditTourDialog::show(scope, &window, tour());
    ASSERT_TRUE(runUntil([this] { return button("Save Changes"); }));
    EXPECT_TRUE(findShown<QAbstractButton>(window, "Purple")->isChecked());
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    EXPECT_EQ(tour()->tourManager, "Ida Strand");
    EXPECT_EQ(tour()->color, "purple");
    EXPECT_EQ(tour()->selectionMode, DateSelectionMode::Specific);
}

TEST_F(EditTourTest, OpensNowhereWhenItsPageIsGoneBeforeTheTourIsLoaded) {
    signInAndSync(ownerEmail);
    service.fail("*", {.held = true});
    auto *page = new QWidget(&window);
    closed = EditTourDialog::show(scope, page, tour());
    ASSERT_TRUE(runUntil([this] { return service.held() > 0; }));
    delete page;
    service.heal();
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    EXPECT_FALSE(button("Save Changes"));
}

TEST_F(EditTourTest, ARuleIsSetUpByKeyboard) {
    open();
    press("Rules");
    findShown<QAbstractButton>(window, [](const auto &each) {
        return each.accessibleName().startsWith("Date Range");
    })->setFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    runPending();
    screenshot("edit-tour-calendar", window, {{1000, 900}, {400, 900}});
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    for (const QString &day : {"Friday", "Saturday"}) press(day);
    screenshot("edit-tour-rule", window, {{1000, 900}, {400, 900}});
    const Shared<Tour> before = tour();
    press("Save Changes");
    EXPECT_TRUE(says("outside the new dates")) << "a slip in the calendar must not cost a show";
    screenshot("edit-tour-shows-left-out", window, {{1000, 900}, {400, 900}});
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    runPending();
    EXPECT_EQ(tour(), before);
    press("Save Changes");
    press("Remove");
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    EXPECT_EQ(tour()->ruleDays, (QList<qint64>{5, 6}));
    EXPECT_FALSE(tour()->selectedDates.isEmpty());
    for (const DateTime &day : tour()->selectedDates) EXPECT_TRUE(tour()->ruleDays.contains(day.date().dayOfWeek()));
}

TEST_F(EditTourTest, AddedDaysGoIntoThePlanThatWasMadeOnAnotherComputer) {
    signInAndSync(ownerEmail);
    const QString id = tour()->id;
    resultOf(scope.notifier(tourListProvider).loadTourDetails(id));
    const QDate end = tour()->endDate->date();
    JsonObject &there = service.state.tour(id)->document;
    Json::List plans = there[u"tourPlan"].list();
    JsonObject anew = plans.last().map();
    anew.set("rationale", "Planned anew");
    anew.set("createdAt", clock->now().toIso());
    there.set("tourPlan", plans << anew);

    closed = EditTourDialog::show(scope, &window, tour());
    ASSERT_TRUE(runUntil([this] { return tour()->tourPlans.size() == 2; }));
    auto *dates = findShown<TourDatesField>(window);
    TourDates longer = dates->dates();
    longer.end = DateTime(end.addDays(2));
    dates->set(longer);
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    const auto lastDay = [this](qsizetype plan) { return tour()->tourPlans[plan]->itinerary.last()->date.date(); };
    EXPECT_EQ(lastDay(0), end);
    EXPECT_EQ(lastDay(1), end.addDays(2));
    EXPECT_EQ(tour()->tourPlans[1]->rationale, "Planned anew");
}

TEST_F(EditTourTest, WithoutDatesTheItineraryStays) {
    open();
    const auto plans = tour()->tourPlans;
    ASSERT_FALSE(plans.isEmpty());
    press("Specific");
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    EXPECT_EQ(tour()->startDate, std::nullopt);
    EXPECT_EQ(tour()->tourPlans, plans);
}

TEST_F(EditTourTest, ProblemsAreToldAndKeepItOpen) {
    open();
    type("Tour Name", tours().last()->name.toUpper());
    type("Artist Name", "");
    press("Save Changes");
    EXPECT_TRUE(says("A tour with this name already exists"));
    EXPECT_TRUE(says("Please enter an artist"));
    screenshot("edit-tour-problems", window, {{1000, 900}, {400, 900}});

    type("Tour Name", QString("A name that goes on and on ").repeated(6));
    type("Artist Name", "Aurora");
    const QString folder =
        scope.read(tourRepositoryProvider)->getToursDirectory(scope.read(signedInUserIdProvider)) + "/" + tour()->id;
    QDir().mkpath(folder + "/tour.json.tmp"); // nothing can be written any more
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return says("Your changes could not be saved"); }));
    EXPECT_FALSE(closed->ready());
    EXPECT_TRUE(button("Save Changes"));
    screenshot("edit-tour-refused", window, {{1000, 900}, {400, 600}});
}

TEST_F(EditTourTest, DeletingDropsNothingUnasked) {
    open();
    type("Tour Manager", "Ida Strand");
    press("Delete Tour");
    ASSERT_TRUE(says("What you entered has not been saved."));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    runPending();
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    EXPECT_EQ(tour()->tourManager, "Ida Strand");
}

TEST_F(EditTourTest, DeletingAsksFirst) {
    open();
    const QString id = tour()->id;
    press("Delete Tour");
    EXPECT_TRUE(says("permanently delete the tour"));
    EXPECT_FALSE(button("Save Changes"));
    Q_EMIT findShown<HoldToConfirmButton>(window)->confirmed();
    ASSERT_TRUE(runUntil([this] { return closed->ready(); }));
    for (const auto &left : tours()) EXPECT_NE(left->id, id);
}

} // namespace
