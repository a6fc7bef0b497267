#include "features/venues/domain/research_rules.h"

#include <gtest/gtest.h>

TEST(ResearchRules, ByArtistAVenueOfUnknownTypeCounts) {
    const ResearchFilter filter({}, {.venueTypes = {"Club"}});
    EXPECT_TRUE(filter.counts({.venueName = "Hall"}));
    EXPECT_FALSE(filter.counts({.venueName = "Hall", .venueType = "Theater"}));
    EXPECT_FALSE(filter.isOfType({.venueName = "Hall"})) << "a city's venues have one";
}

TEST(ResearchRules, EachTypeOfVenueHasItsTurn) {
    QList<Shared<Venue>> venues;
    for (const char *type : {"Club", "club ", "CLUB", "Bar", "Hall"}) venues << shared(Venue{.venueType = type});
    const auto typesOf = [&venues](int limit) {
        QStringList types;
        for (const auto &venue : takenInTurns(venues, limit)) types << *venue->venueType;
        return types;
    };
    EXPECT_EQ(typesOf(4), QStringList({"Club", "Bar", "Hall", "club "}));
    EXPECT_EQ(typesOf(9).size(), 5);
    EXPECT_EQ(typesOf(0).size(), 0);
}
