#include "features/tour_setup/domain/venue_choice.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueChoice, KeepsWhatTheAnswersAskFor) {
    const VenueRefs venues{
        shared(Venue{.venueName = "Blue", .location = "Oslo, Norway", .capacity = "500", .venueType = "nightclub"}),
        shared(Venue{.venueName = "Red", .location = "Bergen, NO", .capacity = "501", .venueType = "N/A"}),
        shared(Venue{.venueName = "Green", .location = "Malmö, Sweden", .capacity = "300-400", .venueType = "Quarry"}),
    };
    const auto names = [](const VenueRefs &kept) {
        QString all;
        for (const auto &venue : kept) all += venue->venueName.front();
        return all;
    };
    WizardTourData data;
    EXPECT_EQ(names(filterByCountry(venues, data)), "BRG");
    EXPECT_EQ(names(filterByCapacity(venues, data)), "BRG");
    EXPECT_EQ(names(filterByVenueType(venues, data)), "BRG");
    data = {.locations = {{"Norway"}}, .venueSizes = {"Small (301-500)"}, .venueTypes = {"Nightclub"}};
    EXPECT_EQ(names(filterByCountry(venues, data)), "BR");
    EXPECT_EQ(names(filterByCapacity(venues, data)), "B");
    EXPECT_EQ(names(filterByVenueType(venues, data)), "B");
    data.includeUnknownCapacity = data.includeUnknownVenueTypes = true;
    EXPECT_EQ(names(filterByCapacity(venues, data)), "BG") << "several numbers are no known capacity";
    EXPECT_EQ(names(filterByVenueType(venues, data)), "BR") << "a quarry is known to be none";
}

TEST(VenueChoice, CountsTheShowsThatATourNeeds) {
    const auto shows = [](const QList<QDate> &days, int nights, int restDays) {
        return calculateRequiredShows({.dates = withDays({}, days), .consecutiveNights = nights, .restDays = restDays});
    };
    const QList<QDate> june{{2026, 6, 1}, {2026, 6, 30}};
    EXPECT_EQ(shows(june, 5, 2), 22);
    EXPECT_EQ(shows(june, noNightLimit, 2), 30);
    EXPECT_EQ(shows(june, 0, 0), 1);
    EXPECT_EQ(shows({{2026, 6, 1}}, 5, 2), 1);
    EXPECT_EQ(shows({}, 5, 2), 5) << "as long as nobody knows";
    const TourDates specific{.mode = DateSelectionMode::Specific};
    EXPECT_EQ(calculateRequiredShows({.dates = specific}), 1);
    EXPECT_EQ(calculateRequiredShows({.dates = withDays(specific, june)}), 2);
}

TEST(VenueChoice, KnowsWhomItCanWriteTo) {
    Venue venue{.contactFirstName = "Ada", .contactEmail = " ada@blue.example ", .contactPhone = "1", .website = "w"};
    EXPECT_TRUE(hasUsableEmail(venue));
    EXPECT_FALSE(needsContactEnrichment(venue));
    venue.website = " ";
    EXPECT_TRUE(needsContactEnrichment(venue));
    for (const char *address : {"", "N/A", "Not provided", "ada@blue", "ada@blue.example, bob@blue.example"}) {
        venue.contactEmail = address;
        EXPECT_FALSE(hasUsableEmail(venue)) << address;
    }
}

} // namespace
