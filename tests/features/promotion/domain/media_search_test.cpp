#include "features/promotion/domain/media_search.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Tour sample() {
    Tour tour;
    tour.savedVenues << shared(Venue{.venueName = "Hall", .location = "Leeds", .venueId = "1"})
                     << shared(Venue{.venueName = "Club", .location = "York", .venueId = "2"});
    tour.savedMedia << shared(MediaOutlet{.name = "Courier", .searchSource = "Hall"})
                    << shared(MediaOutlet{.name = "Echo", .searchSource = "Cork"});
    return tour;
}

TEST(MediaSearchTest, LooksAroundTheChosenVenuesThatAreStillThere) {
    MediaSearchForm form{.venues = {"id-2", "id-9"}, .location = "Cork"};
    EXPECT_EQ(searchFor(form, sample()), (MediaSearch{.places = {{"York", "Club"}}, .missingVenues = 1}));
    EXPECT_FALSE(wasSearched(form, sample()));
    form.venues << "id-1";
    EXPECT_TRUE(wasSearched(form, sample()));
}

TEST(MediaSearchTest, LooksAroundAnyOtherPlace) {
    MediaSearchForm form{.isAroundVenues = false, .location = " "};
    EXPECT_TRUE(form.isEmpty());
    form.location = " Cork ";
    EXPECT_FALSE(form.isEmpty());
    EXPECT_EQ(searchFor(form, sample()), (MediaSearch{.places = {{"Cork", "Cork"}}}));
    EXPECT_TRUE(wasSearched(form, sample()));
    for (const auto &[typed, radius] : {std::pair{"", "50 mi"}, {"0", "50 mi"}, {"120", "120 mi"}}) {
        form.hasSurroundings = true;
        form.radiusUnit = "mi";
        form.radius = typed;
        EXPECT_EQ(searchFor(form, sample()).radius, radius);
    }
}

TEST(MediaSearchTest, SaysWhatCameOfIt) {
    const std::pair<MediaSearchReport, const char *> cases[]{
        {{.found = 1}, "Found 1 media outlet."},
        {{.found = 7, .withoutOutlets = {"Hall"}}, "Found 7 media outlets. No media outlets were found around Hall."},
        {{.failed = {"A", "B", "C", "D", "E"}, .problem = "No answer"},
         "The search around A, B, C and 2 more failed: No answer"},
        {{.missingVenues = 1}, "1 of the venues that you chose is no longer among those of the tour."}};
    for (const auto &[report, text] : cases) EXPECT_EQ(report.text(), text);
}

} // namespace
