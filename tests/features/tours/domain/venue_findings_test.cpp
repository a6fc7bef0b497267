#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueFindingsTest, AMarkerNeverReplacesACapacity) {
    Venue venue{.venueName = "Blue Room", .capacity = "640", .isCapacityConfident = true};
    for (const char *marker : {"N/A", "Error"}) EXPECT_EQ(withFindings(venue, FoundCapacity{{}, marker, false}), venue);
    EXPECT_EQ(withFindings(venue, FoundCapacity{{}, "700", false}).capacity, "700");
    EXPECT_FALSE(withFindings(venue, FoundCapacity{{}, "700", false}).isCapacityConfident);

    for (const std::optional<QString> &unknown :
         {std::optional<QString>(), {" "}, {"Not provided"}, {"N/A"}, {"Error"}}) {
        venue.capacity = unknown;
        const Venue tried = withFindings(venue, FoundCapacity{{}, "Error", false});
        EXPECT_EQ(tried.capacity, "Error");
        EXPECT_FALSE(tried.isCapacityConfident);
    }
}

TEST(VenueFindingsTest, CoordinatesAreReplacedTogetherOrNotAtAll) {
    Venue venue{.latitude = "53.8", .longitude = "-1.5"};
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "Error", "Error"}), venue);
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "51.9", "N/A"}), venue);
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "51.9", "-8.5"}).longitude, "-8.5");
    venue.longitude = "N/A";
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "Error", "Error"}).latitude, "Error");
}

} // namespace
