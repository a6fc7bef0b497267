#include "features/venues/domain/venue_texts.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueTexts, OnlyWhatWasTypedReplacesWhatIsStored) {
    const Venue found{.contactFirstName = "Sam",
                      .contactEmail = "found@hall.test",
                      .contactPhone = "N/A",
                      .contactVerificationStatus = "Verified"};
    const Venue called = withTexts(found, VenueContactTexts{.contactPhone = " 0113 "});
    EXPECT_EQ(called.contactPhone, "0113");
    EXPECT_EQ(called.contactEmail, found.contactEmail);
    EXPECT_EQ(called.contactFirstName, "Sam");
    EXPECT_EQ(called.contactVerificationStatus, "Verified");
    EXPECT_EQ(withTexts(found, VenueContactTexts{.contactEmail = "Found@Hall.test"}), found);
    EXPECT_EQ(withTexts(found, VenueContactTexts{.contactEmail = ""}).contactVerificationStatus, "Unverified");
}

TEST(VenueTexts, WhoChoosesAnotherAddressStillHasTheFormerOne) {
    const auto choose = [](Venue venue, const char *address) {
        return withTexts(std::move(venue), VenueContactTexts{.contactEmail = address});
    };
    const Venue hall{.contactEmail = "ann@hall.test", .alternativeEmails = {"Bar@hall.test", "info@hall.test"}};
    const Venue chosen = choose(hall, "Bar@hall.test");
    EXPECT_EQ(chosen.alternativeEmails, (QStringList{"ann@hall.test", "info@hall.test"}));
    EXPECT_EQ(choose(chosen, "bar@hall.test"), chosen) << "it is the same one";
    EXPECT_EQ(choose(hall, "anne@hall.test").alternativeEmails, hall.alternativeEmails) << "a slip was corrected";

    const Venue unknown{.contactEmail = "Not provided", .alternativeEmails = hall.alternativeEmails};
    const Venue first = choose(unknown, "info@hall.test");
    EXPECT_EQ(first.alternativeEmails, hall.alternativeEmails);
    EXPECT_EQ(choose(first, "bar@hall.test").alternativeEmails, QStringList("info@hall.test"));
}

TEST(VenueTexts, CoordinatesAreNumbersInTheirRange) {
    struct Case {
        const char *text, *latitude, *longitude;
    };
    for (const Case &each : {Case{" ", "Latitude is required", "Longitude is required"},
                             {"12,5", "Invalid number format", "Invalid number format"},
                             {"-90", "", ""},
                             {"٥٣.٨", "", ""},
                             {"90.0001", "Must be between -90 and 90", ""},
                             {"-180", "Must be between -90 and 90", ""},
                             {"nan", "Must be between -90 and 90", "Must be between -180 and 180"}}) {
        EXPECT_EQ(latitudeProblem(each.text), each.latitude) << each.text;
        EXPECT_EQ(longitudeProblem(each.text), each.longitude) << each.text;
    }
}

TEST(VenueTexts, ATypedVenueHoldsWhatWasGiven) {
    const Venue venue = venueOf({.venueName = " Le Bar ",
                                 .city = "Paris ",
                                 .country = " France",
                                 .capacity = "about 300",
                                 .contactEmail = "Ann@Bar.test",
                                 .contactPhone = " "},
                                "7");
    EXPECT_EQ(venue, (Venue{.venueName = "Le Bar",
                            .location = "Paris, France",
                            .venueId = "manual_7",
                            .capacity = "about 300",
                            .contactEmail = "ann@bar.test"}));
    EXPECT_EQ(venueOf({.venueName = "Le Bar", .city = "Paris"}, "8").location, "Paris");
    EXPECT_EQ(withTexts(Venue(), VenueDetailTexts{.capacity = "٣٠٠"}).capacity, "300");
}

} // namespace
