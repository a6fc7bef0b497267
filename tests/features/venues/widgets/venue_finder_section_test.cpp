#include "features/venues/widgets/venue_finder_section.h"

#include "core/widgets/scroll_view.h"
#include "features/itinerary/itinerary_fixture.h"
#include "features/research/data/web_pages.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/providers/venue_research.h"
#include "support/cut_controls.h"
#include "support/sample_pages.h"

using namespace std::chrono_literals;

namespace {

// Each page comes when the test says so.
class LatePages : public SamplePages {
public:
    Task<std::optional<QString>> fetchPageContent(PageFetch request) override {
        if (isLate) {
            waiting << Answer<void>();
            co_await waiting.last().task();
        }
        co_return co_await SamplePages::fetchPageContent(request);
    }
    bool isLate = false;
    QList<Answer<void>> waiting;
};

class VenueFinderTest : public ItineraryFixture {
protected:
    VenueFinderTest() { scope.provide(pageSourceProvider, std::shared_ptr<PageSource>(pages)); }

    void openFinder(std::function<void(Tour &)> edit = {}) {
        open({}, std::move(edit));
        put(new VenueFinderSection(scope, tourId));
    }
    void chooseTab(const QString &name) {
        findShown<QAbstractButton>(window, name)->click();
        runPending();
    }
    void searchArtist(const QString &name) {
        type("Enter artist name...", name);
        QTest::keyClick(field("Enter artist name..."), Qt::Key_Return);
    }
    QAbstractButton *offered(const QString &name) { return findShown<QAbstractButton>(window, "Add " + name); }
    void finishSearch() {
        EXPECT_TRUE(clock->skipPausesUntil([this] { return !button("Stop search"); }));
    }
    const std::shared_ptr<LatePages> pages = std::make_shared<LatePages>();
};

TEST_F(VenueFinderTest, ACityIsChosenAndSearchedOnce) {
    openFinder();
    EXPECT_TRUE(says("No cities added yet."));
    EXPECT_FALSE(button("Find Venues")->isEnabled());
    type("Add City", "Leeds");
    clock->advance(500ms);
    ASSERT_TRUE(runUntil([this] { return findShown<QListWidget>(window) != nullptr; }));
    QTest::keyClick(field("Add City"), Qt::Key_Down);
    QTest::keyClick(field("Add City"), Qt::Key_Return);
    ASSERT_TRUE(runUntil([this] { return button("Find Venues in 1 City") != nullptr; }));
    EXPECT_TRUE(says("Leeds"));
    runPending();
    screenshot("venue_finder_city", window, {{1000, 800}, {400, 900}});

    service.fail("GET venues/search", {.held = true, .times = 1});
    press("Find Venues in 1 City");
    EXPECT_FALSE(field("Add City"));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
    EXPECT_TRUE(button("Stop search")) << "a key too many stops nothing";
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_TRUE(button("Stop search")->hasFocus());
    runPending();
    screenshot("venue_finder_progress", window, {{1000, 400}, {400, 400}});
    press("Stop search");
    service.release();
    ASSERT_TRUE(button("Find Venues in 1 City")) << "what was stopped is searched again";
    press("Find Venues in 1 City");
    finishSearch();
    EXPECT_TRUE(runUntil([this] { return button("All Cities Searched") != nullptr; }));
}

TEST_F(VenueFinderTest, ArtistsLeadToVenues) {
    openFinder();
    chooseTab("By Artist");
    EXPECT_FALSE(button("Find Venues"));
    searchArtist("Juno Vale");
    ASSERT_TRUE(runUntil([this] { return offered("Juno Vale") != nullptr; }));
    runPending();
    screenshot("venue_finder_artist_search", window, {{1000, 900}, {400, 900}});
    QTest::keyClick(field("Enter artist name..."), Qt::Key_Down);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    ASSERT_TRUE(runUntil([this] { return button("Find Venues") != nullptr; }));

    auto *isEnabled = findShown<QCheckBox>(window, "Research Juno Vale");
    isEnabled->click();
    runPending();
    EXPECT_FALSE(button("Find Venues")->isEnabled());
    isEnabled->click();
    findShown<QCheckBox>(window, "Include Similar Artists")->click();
    runPending();
    type("Artist Limit", "2");
    scope.notifier(venueFiltersProvider(tourId)).toggleMainListCountryFilter("Ireland"); // capacities of a few only
    press("Find Venues");
    finishSearch();
    EXPECT_TRUE(runUntil([this] { return says("Venues Found") && says("Discovered Similar Artists"); }));
    runPending();
    screenshot("venue_finder_artists", window, {{1000, 1300}, {400, 1800}});
}

TEST_F(VenueFinderTest, AnAnswerToAnOlderTextNeverShows) {
    openFinder();
    chooseTab("By Artist");
    pages->isLate = true;
    searchArtist("Juno Vale");
    searchArtist("Nobody at all");
    ASSERT_EQ(pages->waiting.size(), 2);
    pages->waiting[1].give();
    EXPECT_TRUE(runUntil([this] { return says("No results found."); }));
    pages->waiting[0].give();
    runPending();
    EXPECT_FALSE(offered("Juno Vale"));

    searchArtist("Juno Vale");
    type("Enter artist name...", "Juno");
    pages->waiting.last().give();
    runPending();
    EXPECT_FALSE(offered("Juno Vale"));
}

TEST_F(VenueFinderTest, WhatLiesBelowStaysInPlaceWhenResearchBeginsAndEnds) {
    open({});
    auto *page = new QWidget, *below = new QWidget;
    below->setFixedHeight(3000);
    auto *column = new QVBoxLayout(page);
    column->addWidget(new VenueFinderSection(scope, tourId));
    column->addWidget(below);
    auto *scroller = put(new ScrollView(page));
    window.resize(1000, 600);
    runPending();
    below->setFocus();
    scroller->verticalScrollBar()->setValue(below->y() - 100);
    const auto place = [&] { return below->mapTo(scroller, QPoint()).y(); };
    const int before = place(), height = page->height();
    {
        const WorkRun run = scope.notifier(researchWorkProvider(tourId)).begin("Searching...");
        runPending();
        EXPECT_EQ(place(), before);
        EXPECT_LT(page->height(), height - 200);
    }
    runPending();
    EXPECT_EQ(place(), before);
    EXPECT_EQ(page->height(), height);
}

TEST_F(VenueFinderTest, WhoOnlyLooksChangesNothing) {
    open({}, [](Tour &tour) { tour.primaryArtistSlugs = {"600137-juno-vale"}; });
    scope.provide(tourRightsProvider(tourId), {.isReadOnly = true});
    put(new VenueFinderSection(scope, tourId));
    chooseTab("By Artist");
    EXPECT_FALSE(button("Find Venues")->isEnabled());
    EXPECT_FALSE(button("Clear All")->isEnabled());
    EXPECT_FALSE(button("Delete the data of Juno Vale"));
    auto *isEnabled = findShown<QCheckBox>(window, "Research Juno Vale");
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, isEnabled->mapTo(&window, isEnabled->rect().center()));
    EXPECT_TRUE(isEnabled->isChecked());
}

TEST_F(VenueFinderTest, TheLongestNamesFitIntoANarrowWindow) {
    openFinder([](Tour &tour) {
        const QString city = "Llanfairpwllgwyngyllgogerychwyrndrobwllllantysiliogogogoch, Wales, United Kingdom";
        tour.notes = {shared(TourNote{.title = "Wizard Filter City", .content = city + "|Ii, Finland"}),
                      shared(TourNote{.title = "Wizard Filter Venue Types", .content = QString(90, 'M')})};
        tour.primaryArtistSlugs = {"7-and-you-will-know-us-by-the-trail-of-dead-and-their-many-friends"};
    });
    window.resize(400, 1400);
    runPending();
    EXPECT_EQ(cutControls(window), QStringList());
    screenshot("venue_finder_long_names", window, {{400, 1000}});
    EXPECT_EQ(window.width(), 400);
    chooseTab("By Artist");
    EXPECT_EQ(window.width(), 400);
    screenshot("venue_finder_long_artist", window, {{400, 1400}});
}

TEST_F(VenueFinderTest, IsOpenWhileTheTourHasNoVenues) {
    openFinder([](Tour &tour) { tour.savedVenues = {shared(Venue{.venueName = "Hall"})}; });
    EXPECT_FALSE(field("Add City"));
}

} // namespace
