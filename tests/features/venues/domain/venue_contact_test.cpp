#include "features/venues/domain/venue_contact.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueContact, MarkersAreNothing) {
    const VenueContact contact = VenueContact::of({.contactFirstName = "Not provided",
                                                   .contactEmail = "Booking@Hall.test",
                                                   .contactPhone = "N/A",
                                                   .contactVerificationStatus = "NotFound",
                                                   .website = "https://www.Bandsintown.test/v/7",
                                                   .about = "Old wool store. \n\n Two floors."});
    EXPECT_EQ(contact.person, "booking@hall.test");
    EXPECT_EQ(contact.address, AddressState::Fine) << "there is an address";
    EXPECT_EQ(contact.phone + contact.website + contact.minimumAge, "");
    EXPECT_EQ(contact.about, "Old wool store. Two floors.");
}

TEST(VenueContact, TellsHowFarAnAddressCanBeTrusted) {
    Venue venue{.contactFirstName = "Sam", .contactEmail = "sam@hall.test", .contactVerificationStatus = "Risky"};
    EXPECT_EQ(VenueContact::of(venue).address, AddressState::Risky);
    EXPECT_EQ(VenueContact::of(venue).person, "Sam - sam@hall.test");
    venue.contactEmail = "N/A";
    EXPECT_EQ(VenueContact::of(venue).address, AddressState::Fine);
    venue.contactVerificationStatus = "NotFound";
    EXPECT_EQ(VenueContact::of(venue).address, AddressState::NotFound);
}

TEST(VenueContact, ALookupMayBeRepeatedWhenItFoundNothing) {
    EXPECT_FALSE(hasFailedContactLookup({})) << "there was none";
    EXPECT_TRUE(hasFailedContactLookup({.contactEmail = "N/A"}));
    EXPECT_TRUE(hasFailedContactLookup({.contactVerificationStatus = "NotFound"}));
    for (const char *status : {"No email found", "Not Found", "Error"}) {
        EXPECT_TRUE(hasFailedContactLookup({.contactStatus = status})) << status;
        EXPECT_FALSE(hasFailedContactLookup({.contactEmail = "sam@hall.test", .contactStatus = status})) << status;
    }
}

TEST(VenueContact, ThePhoneNumberIsReadable) {
    EXPECT_EQ(VenueContact::of({.contactPhone = "+4930123456"}).phone, "+493 0123456");
    for (const char *stored : {"+49 30 123456", "030123456", "+49-30"})
        EXPECT_EQ(VenueContact::of({.contactPhone = stored}).phone, stored);
}

TEST(VenueContact, OnlyWebPagesAreOpened) {
    EXPECT_EQ(webPageAt("hall.example/gigs"), QUrl("https://hall.example/gigs"));
    EXPECT_EQ(webPageAt("HTTP://hall.example"), QUrl("http://hall.example"));
    for (const char *other : {"", "ask at the bar", "sam@hall.example", "mailto:sam@hall.example", "file:///etc/passwd",
                              "javascript:alert(1)", "java\nscript:alert(1)", "https://"})
        EXPECT_FALSE(webPageAt(other).isValid()) << other;
}

} // namespace
