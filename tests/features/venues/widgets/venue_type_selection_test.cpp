#include "features/venues/widgets/venue_type_selection.h"

#include "core/widgets/spinner.h"
#include "features/venues/providers/research_choices_notifier.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "support/open_tour.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

namespace {

const QString route = "GET venue-types";

class VenueTypeSelectionTest : public TourFixture {
protected:
    void open() {
        section = new VenueTypeSelectionSection(scope, tourId);
        auto *column = new QVBoxLayout(&window);
        column->setContentsMargins(20, 20, 20, 20);
        column->addWidget(section);
        column->addStretch();
        window.resize(600, 400);
        showActive(window);
    }
    void offer(const QStringList &types) {
        Json::List list;
        for (const QString &type : types) list << Json(type);
        service.fail(route, {.status = 200, .body = list});
    }
    QAbstractButton *button(const QString &name) const { return findShown<QAbstractButton>(window, name); }
    bool isReady() const {
        return runUntil([this] { return !findShown<Spinner>(window); }, std::chrono::seconds(10));
    }
    void add(int row) { // of those that are offered
        QTest::keyClick(button("Add Venue Type"), Qt::Key_Space);
        for (int i = 0; i <= row; ++i) QTest::keyClick(button("Add Venue Type"), Qt::Key_Down);
        QTest::keyClick(button("Add Venue Type"), Qt::Key_Return);
        runPending();
    }
    QStringList chosen() { return ResearchChoices::of(shown()->notes).venueTypes; }

    QWidget window;
    VenueTypeSelectionSection *section = nullptr;
};

TEST_F(VenueTypeSelectionTest, TypesAreChosenAndRemoved) {
    offer({"Theatre", "theater", "Arena", "something else entirely"});
    open();
    ASSERT_TRUE(isReady());
    ASSERT_TRUE(button("Add Venue Type"));
    screenshot("venue-types-none", window, {{600, 400}});
    add(0);
    ASSERT_EQ(chosen().size(), 1);
    ASSERT_TRUE(button("Add Venue Type"));
    add(0);
    const QStringList both = chosen();
    ASSERT_EQ(both.size(), 2) << "each standard type is offered once";
    EXPECT_FALSE(button("Add Venue Type")) << "nothing is left";
    screenshot("venue-types-all", window, {{600, 400}, {340, 400}});

    button("Remove " + both.first())->click();
    runPending();
    EXPECT_EQ(chosen(), QStringList(both.last()));
    EXPECT_TRUE(button("Add Venue Type"));
}

TEST_F(VenueTypeSelectionTest, TheyComeOnceThereIsAConnection) {
    service.fail(route, {.status = 500});
    machine.connectivity->change({});
    open();
    ASSERT_TRUE(isReady());
    EXPECT_FALSE(button("Add Venue Type"));
    offer({"Theatre"});
    machine.connectivity->change({Connection::Wifi});
    EXPECT_TRUE(runUntil([this] { return button("Add Venue Type"); }));
}

TEST_F(VenueTypeSelectionTest, OnlyTheLatestCountriesCount) {
    offer({"Theatre"});
    resultOf(scope.notifier(researchChoicesProvider(tourId)).updateVenueTypeFilters({"Stadium"}, false));
    open();
    ASSERT_TRUE(isReady());
    service.fail(route, {.held = true, .times = 1});
    scope.notifier(venueFiltersProvider(tourId)).toggleMainListCountryFilter("Norway");
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
    EXPECT_TRUE(findShown<Spinner>(window));
    EXPECT_TRUE(button("Remove Stadium")) << "without a connection the lookup has no end";

    offer({});
    scope.notifier(venueFiltersProvider(tourId)).toggleMainListCountryFilter("Sweden");
    ASSERT_TRUE(isReady());
    EXPECT_TRUE(findShown<QLabel>(window, "No venue types found for the selected countries."));
    service.release();
    service.fail(route, {.status = 500});
    scope.notifier(venueFiltersProvider(tourId)).toggleMainListCountryFilter("Norway");
    ASSERT_TRUE(isReady());
    EXPECT_FALSE(button("Add Venue Type"));
    EXPECT_TRUE(button("Remove Stadium"));
}

} // namespace
