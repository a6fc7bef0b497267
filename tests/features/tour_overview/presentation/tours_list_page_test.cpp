
#include "app/pages.h"
#include "features/navigation/presentation/open_page.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/shared/widgets/dropdown_field.h"
#include "features/tour_overview/widgets/tour_cards_view.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/providers/background_tour_provider.h"
#include "support/cut_controls.h"
#include "support/dialog_fixture.h"

namespace {

Shared<Tour> tourNamed(const QString &name, const QString &artist, int months, const QStringList &places) {
    TourPlan plan;
    for (const QString &place : places)
        plan.itinerary << shared(ItineraryItem{.activity = "Show Day", .venueName = "Hall", .locationName = place});
    const DateTime start = DateTime(QDate(2026, 3, 1).addMonths(months));
    return shared(Tour{.id = "id of " + name,
                       .name = name,
                       .artist = artist,
                       .startDate = start,
                       .endDate = start.addDays(20),
                       .tourPlans = {shared(plan)},
                       .createdAt = start});
}

class ToursListPageTest : public DialogFixture {
protected:
    ToursListPageTest() {
        scope.provide(pageTableProvider, shared(pageTable()));
        show({tourNamed("Northern Lights", "Aurora", 2, {"Oslo, Norway", "Malmö, Sweden"}),
              tourNamed("A Long Summer of Open Air Festivals and Small Halls by the Sea", "The Night Owls", 4,
                        {"Leeds, United Kingdom"}),
              tourNamed("Last Winter", "Aurora", -3, {"Bergen, Norway"}), tourNamed("Unplanned", "", 6, {})});
    }
    void show(const TourRefs &tours) { scope.provide(tourListProvider, AsyncValue<TourRefs>::loaded(tours)); }
    Task<> open(TourStatusFilter status = TourStatusFilter::All) {
        const Task<> page = openPage(&window, AppPage::ToursList, {.scope = scope, .status = status});
        runPending();
        return page;
    }
    QStringList listed() const {
        const auto *view = findShown<TourCardsView>(window);
        QStringList names;
        for (int row = 0; view && row < view->model()->rowCount(); ++row)
            names << view->model()->index(row, 0).data().toString();
        return names;
    }
    void click(int row) {
        auto *view = findShown<TourCardsView>(window);
        QTest::mouseClick(view->viewport(), Qt::LeftButton, {},
                          view->visualRect(view->model()->index(row, 0)).center());
        runPending();
    }
};

TEST_F(ToursListPageTest, ListsWhatTheUserLooksForAndOpensIt) {
    const Task<> page = open(TourStatusFilter::Upcoming);
    EXPECT_EQ(listed().size(), 3);
    press("All");
    EXPECT_EQ(listed().size(), 4);
    EXPECT_TRUE(says("4"));
    scope.write(selectedTourIdProvider, QString("id of Northern Lights"));
    (void)scope.notifier(backgroundTourProvider).startGeneration("Last Winter");
    runPending();
    screenshot("tours-list", window, {{1400, 900}, {400, 800}});
    window.resize(400, 800);
    runPending();
    EXPECT_EQ(cutControls(window), QStringList());

    window.resize(1000, 800);
    runPending();
    auto *countries = findShown<DropdownField>(window, "Filter by Country");
    ASSERT_TRUE(countries);
    countries->open();
    runPending();
    findShown<QAbstractButton>(window, "All Countries")->click();
    runPending();
    EXPECT_EQ(scope.read(selectedCountryFilterProvider), (QStringList{"Norway", "Sweden", "United Kingdom"}));
    screenshot("tours-list-countries", window, {{1000, 800}});
    countries->close();
    scope.write(selectedCountryFilterProvider, {});

    type("Search tours...", "aurora");
    runPending();
    EXPECT_EQ(listed(), (QStringList{"Northern Lights", "Last Winter"}));
    scope.write(selectedCountryFilterProvider, {"Sweden"});
    runPending();
    EXPECT_EQ(listed(), QStringList{"Northern Lights"});

    scope.write(selectedTabIndexProvider, 2);
    click(0);
    EXPECT_TRUE(page.ready());
    EXPECT_EQ(scope.read(activeTourIdProvider), "id of Northern Lights");
    EXPECT_EQ(scope.read(selectedTabIndexProvider), 0);
}

TEST_F(ToursListPageTest, ATourThatIsBeingGeneratedLeadsToItsProgress) {
    (void)scope.notifier(backgroundTourProvider).startGeneration("Northern Lights");
    const Task<> page = open();
    type("Search tours...", "north");
    runPending();
    click(0);
    EXPECT_FALSE(page.ready());
    EXPECT_EQ(scope.read(activeTourIdProvider), "");
    EXPECT_FALSE(findShown<TourCardsView>(window)->hasFocus());
}

TEST_F(ToursListPageTest, TheArrowKeyLeadsFromTheSearchToWhatItFound) {
    const Task<> page = open();
    type("Search tours...", "north");
    runPending();
    showActive(window); // which the one of the test before may have taken from it
    QTest::keyClick(window.focusWidget(), Qt::Key_Down);
    QTest::keyClick(window.focusWidget(), Qt::Key_Return);
    EXPECT_TRUE(page.ready());
    EXPECT_EQ(scope.read(activeTourIdProvider), "id of Northern Lights");
}

TEST_F(ToursListPageTest, AnEmptyListSaysWhy) {
    (void)open();
    type("Search tours...", "polka");
    runPending();
    EXPECT_TRUE(says("No tours match your search") && !button("Create Tour"));
    screenshot("tours-list-none", window, {{1000, 700}});
    show({});
    runPending();
    EXPECT_TRUE(says("No tours created yet") && button("Create Tour"));
    scope.provide(tourListProvider, AsyncValue<TourRefs>::failed("no network"));
    runPending();
    EXPECT_TRUE(says("Error: no network") && button("Try again"));
}

} // namespace
