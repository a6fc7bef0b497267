#include "features/venues/domain/exported_venues.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

TEST(ExportedVenues, ATableTellsWhatTheListShows) {
    const auto full = shared(Venue{.venueName = "Smith, Jones & Co.",
                                   .location = "Leeds",
                                   .mentionCount = 3,
                                   .capacity = "350",
                                   .latitude = "-53.8",
                                   .longitude = "N/A",
                                   .venueType = "Bar",
                                   .relativeScore = 87.9,
                                   .venueTier = "A"});
    const auto sought = shared(Venue{.venueName = "Line\nBreak", .capacity = "N/A", .relativeScore = -0.5});
    const auto bare =
        shared(Venue{.venueName = "=HYPERLINK(1)", .location = "York", .capacity = "Error", .venueType = " "});
    EXPECT_EQ(venuesAsCsv({full, sought, bare}, {full}, {sought->key()}),
              "\uFEFFVenue,Location,Venue Type,Mentions,Score,Tier,Latitude,Longitude,Capacities,Actions\n"
              "\"Smith, Jones & Co.\",Leeds,Bar,3,87,A,-53.8,Not Found,350,Added\n"
              "Line Break,,Unknown,0,0,-,Not Found,Not Found,Not Found,\n"
              "'=HYPERLINK(1),York,Unknown,0,-,-,Not Found,Not Found,,");
}
