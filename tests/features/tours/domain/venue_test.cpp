#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

#include "features/tours/domain/venue_size.h"
#include "support/stored_records.h"

TEST(Venue, KeepsItsStoredForm) {
    expectUnchanged<Venue>(
        R"({"venueName":"Blue Room","location":"Leeds","streetAddress":"1 Lane","venueId":"12","artists":["A","B"],)"
        R"("mentionCount":2,"capacity":"300","latitude":"53.8","longitude":"-1.5","contactFirstName":"Ann",)"
        R"("contactLastName":"Lee","contactEmail":"ann@room.example","contactPhone":"1","contactLinkedIn":null,)"
        R"("contactStatus":"Found","availableDates":["2026-03-01T00:00:00.000","2026-03-02T00:00:00.000123Z"],)"
        R"("confirmedSchedule":null,"contacted":true,"isFestival":true,"festivalName":"Fest",)"
        R"("festivalDate":"2026-07-01T00:00:00.000","contactVerificationStatus":"Verified",)"
        R"("contactVerificationAttempts":1,"failedVerificationEmails":["x@y.example"],"alternativeEmails":[],)"
        R"("website":"","logoUrl":null,"bandsintownUrl":null,"facebookUrl":null,"instagramUrl":null,"xUrl":null,)"
        R"("about":null,"venueType":"Club, Bar","minimumAge":"18","venueImage":null,"faq":null,"country":"UK",)"
        R"("emailBackup":null,"emailSourceUrl":null,"isCapacityConfident":false,"relativeScore":7.0,"venueTier":"A"})");
}

TEST(Venue, ReadsTheRowsOfTheWebServiceAndOlderLayouts) {
    expectRewritten<Venue>({
        {R"({"venue_name":"Blue Room","venue_id":12,"contact_email":"ANN@Room.example"})",
         R"({"venueName":"Blue Room","venueId":"12","contactEmail":"ann@room.example","venue_name":null})"},
        {R"({"venue_image":"a.png"})", R"({"logoUrl":"a.png","venueImage":"a.png"})"},
        {R"({"venue_image":"a.png","logoUrl":"b.png"})", R"({"logoUrl":"b.png","venueImage":"a.png"})"},
        {R"({"venue_types":["Club","Bar"]})", R"({"venueType":"Club, Bar"})"},
        {R"({"relativeScore":null,"relative_score":7})", R"({"relativeScore":7.0})"},
        {R"({"score":"N/A"})", R"({"relativeScore":null})"},
        {R"({"contactName":"Ann van Lee"})",
         R"({"contactName":null,"contactFirstName":"Ann","contactLastName":"van Lee"})"},
        {R"({"contactName":"Ann","contactLastName":"Lee"})", R"({"contactFirstName":"Ann","contactLastName":"Lee"})"},
        {R"({"contactName":"Bo Ek","contactFirstName":""})", R"({"contactFirstName":"","contactLastName":null})"},
        {R"({"availableDates":["2026-03-01","soon",20260302]})", R"({"availableDates":["2026-03-01T00:00:00.000"]})"},
        {R"({"artists":"A","mentionCount":"2","isCapacityConfident":"no"})",
         R"({"artists":[],"mentionCount":2,"isCapacityConfident":false})"},
        {"{}", R"({"venueName":"","contactVerificationStatus":"Unverified","isCapacityConfident":true})"},
    });
}

TEST(Venue, TakesTheFirstOfOlderShowLists) {
    const auto showOf = [](const char *json) { return Venue::fromMap(Json::parse(json).value()).confirmedSchedule; };
    EXPECT_EQ(showOf(R"({"venueSchedules":[{"notes":"a"},{"notes":"b"}]})")->notes, "a");
    EXPECT_EQ(showOf(R"({"venueSchedules":[{"notes":"a"}],"confirmedSchedule":{"notes":"c"}})")->notes, "c");
    EXPECT_EQ(showOf(R"({"venueSchedules":[]})"), nullptr);
    EXPECT_EQ(showOf(R"({"venueSchedules":"x"})"), nullptr);
}

TEST(Venue, RefusesWhatWouldBeLost) {
    expectRefused<Venue>({
        R"({"contactFirstName":1})",
        R"({"contactLastName":[]})",
        R"({"contactName":1})",
        R"({"confirmedSchedule":"x"})",
        R"({"venueSchedules":["x"]})",
        R"({"confirmedSchedule":{"setlist":1}})",
    });
}

TEST(Venue, IsKnownByItsKey) {
    EXPECT_EQ((Venue{.venueName = "Blue Room", .location = "Leeds", .venueId = "123"}.key()), "id-123");
    EXPECT_EQ((Venue{.venueName = "Blue Room", .location = "Leeds"}.key()), "Blue Room-Leeds");
    EXPECT_EQ(Venue().key(), "-");
}

TEST(Venue, HoldsItsAddressInLowerCase) {
    Venue venue;
    EXPECT_FALSE(venue.hasValidEmail());
    venue.contactEmail = "ANN@Room.example";
    EXPECT_EQ(venue.contactEmail, "ann@room.example");
    EXPECT_TRUE(venue.hasValidEmail());
}

TEST(Venue, APlaceholderIsNoLogo) {
    for (const char *logo : {"", "Not provided", "https://x.example/PlaceHolder.png"})
        EXPECT_FALSE(Venue{.logoUrl = logo}.hasValidLogo()) << logo;
    EXPECT_FALSE(Venue().hasValidLogo());
    EXPECT_TRUE(Venue{.logoUrl = "https://x.example/a.png"}.hasValidLogo());
}

TEST(VenueSize, IsFoundByItsLabel) {
    EXPECT_EQ(VenueSize::fromLabel("Arena (5,001-15,000)")->maxCapacity, 15000);
    EXPECT_FALSE(VenueSize::fromLabel("Arena (5001-15,000)"));
    for (size_t i = 1; i < venueSizes.size(); ++i)
        EXPECT_EQ(venueSizes[i].minCapacity, venueSizes[i - 1].maxCapacity + 1);
}
