#include "features/tour_overview/presentation/view_tour_page.h"

#include "app/pages.h"
#include "core/services/tile_source.h"
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/navigation/presentation/open_page.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/fuel_settings_notifier.h"
#include "features/tour_overview/map_services.h"
#include "features/tour_overview/providers/tour_route_notifier.h"
#include "features/tour_overview/widgets/panel_handle.h"
#include "features/tour_overview/widgets/tour_map.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"
#include "support/cut_controls.h"
#include "support/open_tour.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

namespace {

struct Stop {
    QString activity, venue, place;
};

class ViewTourPageTest : public TourFixture {
protected:
    ViewTourPageTest() {
        useMapServices(scope, service);
        scope.write(pageTableProvider, shared(pageTable()));
        window.resize(1400, 900);
        showActive(window);
    }
    void plan(const QList<Stop> &stops) {
        TourPlan plan;
        for (const auto &[activity, venue, place] : stops)
            plan.itinerary << shared(ItineraryItem{.day = plan.itinerary.size() + 1,
                                                   .date = DateTime(QDate(2026, 5, 1).addDays(plan.itinerary.size())),
                                                   .activity = activity,
                                                   .venueName = venue,
                                                   .locationName = place,
                                                   .summary = "Load in through the yard behind the house.",
                                                   .confirmed = venue == "Harbour Hall"});
        change([&plan](Tour &tour) {
            tour.name = "Northern Lights Tour";
            tour.artist = "Aurora";
            tour.startDate = plan.itinerary.first()->date;
            tour.tourPlans = {shared(plan)};
            tour.savedVenues = {shared(Venue{.venueName = "Harbour Hall",
                                             .location = "Leeds, England, United Kingdom",
                                             .latitude = "53.79",
                                             .longitude = "-1.54",
                                             .confirmedSchedule = shared(ShowSchedule{
                                                 .doorsTime = "19:00",
                                                 .headlinerTime = "21:15",
                                                 .venueContactName = "Ann Lee",
                                                 .parkingInfo = "Behind the house, ring twice. The gate opens at "
                                                                "noon and closes when the last van has left."})})};
        });
    }
    void planSample() {
        plan({{"Show Day", "Harbour Hall", "Leeds, England, United Kingdom"},
              {"Travel Day", "", "Amsterdam, North Holland, Netherlands"},
              {"Show Day", "The Lantern Club", "Amsterdam, North Holland, Netherlands"},
              {"Day Off", "", "Hamburg, Hamburg, Germany"},
              {"Show Day", "", "Berlin, Berlin, Germany"},
              {"Promo Day", "Radio House", "Copenhagen, Capital Region, Denmark"},
              {"Show Day", "Grand Old Theatre by the Opera", "Oslo, Oslo, Norway"}});
    }
    void open() {
        page = openPage(&window, AppPage::ViewTour, {.scope = scope, .tourId = tourId});
        runPending();
    }
    bool hasRoute() {
        return clock->skipPausesUntil([this] { return !scope.read(tourRouteProvider(tourId)).isLoading; });
    }
    bool hasAllTiles() {
        runPending();
        const auto source = scope.read(tileSourceProvider);
        return runUntil([&] {
            const auto tiles = MapFrame(map()->camera(), map()->size(), 1).tiles();
            return std::ranges::all_of(tiles, [&](const auto &each) { return source->known(each.tile); });
        });
    }
    TourMap *map() const { return findShown<TourMap>(window); }
    Button *button(const QString &name) const { return findShown<Button>(window, name); }
    bool says(const QString &text) const {
        return findShown<QLabel>(window, [&text](const QLabel &each) { return each.text().contains(text); });
    }
    void picture(const QString &name) {
        for (const QSize size : {QSize(1400, 900), QSize(400, 800)}) {
            window.resize(size);
            EXPECT_TRUE(hasAllTiles());
            screenshot(name, window, {size});
        }
        window.resize(1400, 900);
        runPending();
    }

    QWidget window;
    std::optional<Task<>> page;
};

TEST_F(ViewTourPageTest, ShowsTheRouteAndItsDays) {
    planSample();
    open();
    EXPECT_TRUE(says("Calculating route..."));
    ASSERT_TRUE(hasRoute());
    runPending();
    EXPECT_FALSE(says("Calculating route..."));
    EXPECT_TRUE(says(" km") && says("7 items") && says("Northern Lights Tour"));
    for (const auto &place : scope.read(tourRouteProvider(tourId)).places)
        if (place) EXPECT_TRUE(map()->rect().contains(map()->pixelOf(projected(*place))));
    picture("tour-overview");
    scope.write(viewTourMapHeightProvider, 300);
    scope.write(viewTourItineraryHeightProvider, 1000);
    screenshot("tour-overview-days", window, {{1000, 1500}, {400, 1500}});

    Q_EMIT map()->dayClicked(0);
    runPending();
    EXPECT_TRUE(says("Confirmed Details") && says("21:15") && says("Ann Lee"));
    screenshot("tour-overview-day", window, {{1000, 800}, {400, 800}});
    button("Close")->click();
    runPending();

    window.resize(400, 800);
    runPending();
    EXPECT_EQ(cutControls(window), QStringList());
}

TEST_F(ViewTourPageTest, TheTabKeyMeetsTheDaysBeforeWhatLiesBelowThem) {
    planSample();
    open();
    button("Export to Google Maps")->setFocus();
    QStringList names;
    while (names.size() < 20 && !names.contains("Height of the itinerary")) {
        QTest::keyClick(window.focusWidget(), Qt::Key_Tab);
        names << window.focusWidget()->accessibleName();
    }
    EXPECT_EQ(names.filter("Harbour Hall").size(), 1) << names.join('\n').toStdString();
}

TEST_F(ViewTourPageTest, WithoutAnItineraryItSaysWhereToGo) {
    open();
    EXPECT_TRUE(says("Tour Overview") && says("No itinerary generated yet."));
    EXPECT_FALSE(button("Print Tour Plan"));
    screenshot("tour-overview-none", window, {{1000, 700}});
}

TEST_F(ViewTourPageTest, ThePlanGoesOutWithItsMapAndFailuresAreTold) {
    planSample();
    open();
    ASSERT_TRUE(hasRoute());
    button("Print Tour Plan")->click();
    EXPECT_FALSE(button("Share Tour Plan")->isEnabled());
    QElapsedTimer step; // the tiles take their time
    step.start();
    ASSERT_TRUE(runUntil([this, &step] {
        if (step.hasExpired(50)) clock->advance(std::chrono::milliseconds(step.restart()));
        return !machine.printing->jobs.isEmpty();
    }));
    EXPECT_GT(machine.printing->jobs.first().pdf.size(), 50'000) << "the map is in it";
    if (const QString folder = qEnvironmentVariable("SCREENSHOTS"); !folder.isEmpty()) {
        QFile file(folder + "/tour-plan.pdf");
        if (file.open(QIODevice::WriteOnly)) file.write(machine.printing->jobs.first().pdf);
    }
    ASSERT_TRUE(runUntil([this] { return button("Share Tour Plan")->isEnabled(); }));

    machine.sharing->failure = "no programs";
    button("Share Tour Plan")->click();
    EXPECT_TRUE(clock->skipPausesUntil([this] { return says("Error sharing: "); }));
    button("Download Tour Plan")->click(); // and cancelled
    EXPECT_TRUE(clock->skipPausesUntil([this] { return machine.fileDialogs->saves.size() == 1; }));
    runPending();
    EXPECT_FALSE(says("Error saving"));
}

TEST_F(ViewTourPageTest, APlanWithoutANetworkHasNoEmptyMap) {
    service.fail("GET /tiles/{}/{}/{}", {.status = 503});
    planSample();
    open();
    ASSERT_TRUE(hasRoute());
    button("Print Tour Plan")->click();
    ASSERT_TRUE(clock->skipPausesUntil([this] { return !machine.printing->jobs.isEmpty(); }));
    EXPECT_LT(machine.printing->jobs.first().pdf.size(), 50'000);
}

TEST_F(ViewTourPageTest, APanelIsMadeHigherAndLowerButNotTooLow) {
    planSample();
    open();
    window.resize(1400, 500);
    runPending();
    EXPECT_EQ(map()->height(), 350) << "it leaves room to scroll the page";
    window.resize(1400, 900);
    runPending();
    EXPECT_EQ(map()->height(), 630);
    auto *handle = findShown<PanelHandle>(window, "Height of the map");
    ASSERT_TRUE(handle);
    QTest::keyClick(handle, Qt::Key_Down);
    runPending();
    EXPECT_EQ(map()->height(), 670);
    window.resize(1400, 800);
    runPending();
    EXPECT_EQ(map()->height(), 670) << "the user has chosen it";
    QTest::mousePress(handle, Qt::LeftButton, {}, {30, 10});
    const QPointF above(30, -1000);
    QMouseEvent move(QEvent::MouseMove, above, handle->mapToGlobal(above), Qt::NoButton, Qt::LeftButton, {});
    QApplication::sendEvent(handle, &move);
    QTest::mouseRelease(handle, Qt::LeftButton, {}, above.toPoint());
    runPending();
    EXPECT_EQ(map()->height(), 200);
}

TEST_F(ViewTourPageTest, AFuelPriceIsANumber) {
    planSample();
    open();
    button("Change")->click();
    runPending();
    auto *field = findShown<TextField>(window);
    ASSERT_TRUE(field);
    EXPECT_EQ(field->text(), "1.30");
    screenshot("tour-overview-fuel", window, {{1000, 700}});
    field->setText("cheap");
    button("Update")->click();
    runPending();
    EXPECT_TRUE(says("Enter a price"));
    field->setText(" 2,5 ");
    button("Update")->click();
    EXPECT_TRUE(clock->skipPausesUntil([this] { return scope.read(fuelSettingsProvider).pricePerLiter == 2.5; }));
    EXPECT_TRUE(runUntil([this] { return says("$2.5/L"); }));
}

} // namespace
