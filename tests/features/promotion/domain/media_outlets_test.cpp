#include "features/promotion/domain/media_outlets.h"

#include <gtest/gtest.h>

namespace {

const MediaOutlet courier{.name = "Courier", .type = "Newspaper", .contactFirstName = "Jo", .email = "N/A"};

Tour tourWith(const MediaOutlet &outlet) {
    Tour tour;
    tour.savedMedia << shared(MediaOutlet{.name = "Courier", .type = "Magazine"}) << shared(outlet);
    return tour;
}

TEST(MediaOutletsTest, AChangeHitsOneThingOfOneOutlet) {
    Tour tour = tourWith(courier);
    tour = withOutletContacted(tour, keyOf(courier), true);
    tour = withOutletContact(tour, keyOf(courier), {.email = "jo@courier.example"});
    tour = withOutletInCampaign(tour, courier, false);
    MediaOutlet wanted = courier;
    wanted.contactStatus = "contacted";
    wanted.email = "jo@courier.example";
    wanted.savedToCampaign = false;
    EXPECT_EQ(*tour.savedMedia[1], wanted);
    EXPECT_EQ(*tour.savedMedia[0], (MediaOutlet{.name = "Courier", .type = "Magazine"}));
    EXPECT_EQ(withOutletContacted(tour, {"Gone", "Newspaper"}, true), tour);
    EXPECT_EQ(withOutletInCampaign(tour, {.name = "Echo", .type = "Newspaper"}, true).savedMedia.size(), 3);
}

TEST(MediaOutletsTest, WhatALookupFoundTakesNoAddressAway) {
    const OutletContact found{.email = "desk@courier.example", .lastName = "Marsh"};
    const auto after = [&found](const char *email) {
        MediaOutlet outlet = courier;
        outlet.email = email;
        const Tour tour = withFoundContact(tourWith(outlet), keyOf(courier), found);
        return *tour.savedMedia[1]->email + ' ' + tour.savedMedia[1]->contactFirstName.value_or("-") + ' ' +
               tour.savedMedia[1]->contactLastName.value_or("-");
    };
    EXPECT_EQ(after("N/A"), "desk@courier.example Jo Marsh");
    EXPECT_EQ(after("jo at courier"), "desk@courier.example Jo Marsh");
    EXPECT_EQ(after("jo@courier.example"), "jo@courier.example Jo -") << "the user has typed it meanwhile";
}

TEST(MediaOutletsTest, FoundOutletsWaitForTheUser) {
    const MediaOutlet echo{.name = "Echo", .type = "Newspaper"};
    const Tour tour = withFoundOutlets(tourWith(courier), {shared(courier), shared(echo), shared(echo)});
    ASSERT_EQ(tour.savedMedia.size(), 3);
    EXPECT_TRUE(tour.savedMedia[1]->savedToCampaign);
    EXPECT_EQ(tour.savedMedia[2]->name, "Echo");
    EXPECT_FALSE(tour.savedMedia[2]->savedToCampaign);
}

} // namespace
