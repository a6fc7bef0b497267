#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueFindingsTest, AMarkerNeverReplacesACapacity) {
    Venue venue{.venueName = "Blue Room", .capacity = "640", .isCapacityConfident = true};
    for (const char *marker : {"N/A", "Error"})
        EXPECT_EQ(withFindings(venue, FoundCapacity{{}, marker, false}, venue), venue);
    EXPECT_EQ(withFindings(venue, FoundCapacity{{}, "700", false}, venue).capacity, "700");
    EXPECT_FALSE(withFindings(venue, FoundCapacity{{}, "700", false}, venue).isCapacityConfident);

    for (const std::optional<QString> &unknown :
         {std::optional<QString>(), {" "}, {"Not provided"}, {"N/A"}, {"Error"}}) {
        venue.capacity = unknown;
        const Venue tried = withFindings(venue, FoundCapacity{{}, "Error", false}, {});
        EXPECT_EQ(tried.capacity, "Error");
        EXPECT_FALSE(tried.isCapacityConfident);
    }
}

TEST(VenueFindingsTest, CoordinatesAreReplacedTogetherOrNotAtAll) {
    Venue venue{.latitude = "53.8", .longitude = "-1.5"};
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "Error", "Error"}, venue), venue);
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "51.9", "N/A"}, venue), venue);
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "51.9", "-8.5"}, venue).longitude, "-8.5");
    venue.longitude = "N/A";
    EXPECT_EQ(withFindings(venue, FoundCoordinates{{}, "Error", "Error"}, venue).latitude, "Error");
}

TEST(VenueFindingsTest, WhatWasTypedSinceTheLookupBeganStays) {
    const Venue typed{.capacity = "640",
                      .latitude = "53.8",
                      .longitude = "-1.5",
                      .contactFirstName = "Dave",
                      .contactEmail = "dave@room.example",
                      .contactPhone = "0113 1"};
    const FoundContact contact{.firstName = "Eli",
                               .lastName = "Bennett",
                               .email = "eli@room.example",
                               .phone = "0113 2",
                               .verificationStatus = "Verified"};
    const Venue known{.capacity = "500",
                      .latitude = "53.8",
                      .longitude = "-1.6",
                      .contactFirstName = "Ada",
                      .contactEmail = "ada@room.example",
                      .contactPhone = "0113 0"};
    for (const Venue &asked : {Venue(), known}) {
        EXPECT_EQ(withFindings(typed, FoundCapacity{{}, "700", false}, asked), typed);
        EXPECT_EQ(withFindings(typed, FoundCoordinates{{}, "51.9", "-8.5"}, asked), typed);
        EXPECT_EQ(withFindings(typed, contact, asked), typed);
    }
    EXPECT_EQ(withFindings(typed, contact, typed).contactEmail, "eli@room.example") << "it was asked for anew";
}

TEST(VenueFindingsTest, NobodyIsMadeOfTwoPeople) {
    const auto person = [](const Venue &known, const FoundContact &found) {
        const Venue venue = withFindings(known, found, known);
        return venue.contactFirstName.value_or("-") + ' ' + venue.contactLastName.value_or("-");
    };
    const Venue dave{.contactFirstName = "Dave", .contactLastName = "Smith"};
    EXPECT_EQ(person(dave, {.firstName = "Eli"}), "Eli -");
    EXPECT_EQ(person(dave, {.firstName = "Dave", .lastName = "N/A"}), "Dave Smith");
    EXPECT_EQ(person({.contactFirstName = "Dave"}, {.firstName = "Dave", .lastName = "Smith"}), "Dave Smith");
    EXPECT_EQ(person({.contactFirstName = "Dave"}, {.lastName = "Miller"}), "Dave Miller");
    EXPECT_EQ(person(dave, {.lastName = "Miller"}), "- Miller");
    EXPECT_EQ(person(dave, {.email = "eli@room.example"}), "Dave Smith");
}

} // namespace
