#include "features/tours/domain/venue_rows.h"

#include "core/values/csv.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Shared<Venue> blueRoom(const Venue &more = {}) {
    Venue venue = more;
    venue.venueName = "Blue Room";
    venue.location = "Leeds";
    return shared(venue);
}

QList<JsonObject> table(const char *text) { return csvRows(QString(text)); }

} // namespace

TEST(VenueRows, ANewTableHasAColumnForAllThatResearchFinds) {
    const Venue venue{.venueName = "Blue Room",
                      .location = "Leeds",
                      .artists = {"A", "B"},
                      .capacity = "300",
                      .contactEmail = "a@b.example",
                      .alternativeEmails = {"c@d.example", "e@f.example"}};
    EXPECT_EQ(csvText(*rowsWithVenues({}, {shared(venue), shared(Venue{.venueId = "7"})})),
              "Venue,Location,Venue ID,Capacity,Address,Latitude,Longitude,Contact First Name,Contact Last Name,"
              "Contact Email,Contact Phone,Contact LinkedIn,Contact Status,Contact Verification Status,"
              "Contact Verification Attempts,Failed Verification Emails,Alternative Emails,Event/Artist,Type\n"
              "Blue Room,Leeds,,300,,,,,,a@b.example,,,,Unverified,0,,\"c@d.example;e@f.example\",A|B,\n"
              ",,7,,,,,,,,,,,Unverified,0,,,Discovered,");
}

TEST(VenueRows, AKnownVenueLearnsOnlyWhatIsNew) {
    const auto rows = table("Date,Venue,Location,Capacity,Contact Email,Contact Verification Status,Event/Artist\n"
                            "1 May,Blue Room,Leeds,300,a@b.example,Verified,Owls\n");
    const auto after = [&rows](const Venue &venue) { return rowsWithVenues(rows, {blueRoom(venue)}); };

    EXPECT_FALSE(after({.artists = {"Owls"}}));
    EXPECT_FALSE(after({.artists = {"Owls"}, .capacity = "500", .contactEmail = "Not provided"}));
    EXPECT_FALSE(after({.artists = {"Owls"}, .contactEmail = "a@b.example"}));

    const JsonObject another = after({.artists = {"Cats"}})->first();
    EXPECT_EQ(another[u"Event/Artist"], Json("Owls|Cats"));
    for (const auto &[column, value] : rows.first())
        if (column != "Event/Artist") EXPECT_EQ(another[column], value) << qPrintable(column);

    const JsonObject reachable = after({.artists = {"Owls"}, .contactEmail = "new@b.example"})->first();
    EXPECT_EQ(reachable[u"Contact Email"], Json("new@b.example"));
    EXPECT_EQ(reachable[u"Contact Verification Status"], Json("Unverified"));
    EXPECT_EQ(reachable[u"Capacity"], Json("300"));
}

TEST(VenueRows, ColumnsOfEveryRowAreWritten) {
    const auto rows = rowsWithVenues(table("Date,Venue\n1 May,Hall\n"), {blueRoom({.capacity = "300"})}).value();
    EXPECT_EQ(csvRows(csvText(rows))[1][u"Capacity"], Json("300"));
    EXPECT_TRUE(csvText(rows).startsWith("Date,Venue,Location,"));
}

TEST(VenueRows, TakeWhatIsKnownByNow) {
    const VenuesByKey known{{"Blue Room-Leeds", blueRoom({.capacity = "300", .contactVerificationAttempts = 2})}};
    const auto rows = enrichedRows(table("Venue,Location,Capacity,Contact Phone,Alternative Emails\n"
                                         "Blue Room,Leeds,,1,old@b.example\nHall,Leeds,50,,x@b.example\n"),
                                   known);
    EXPECT_EQ(rows[0][u"Capacity"], Json("300"));
    EXPECT_EQ(rows[0][u"Contact Phone"], Json("1"));
    EXPECT_EQ(rows[0][u"Alternative Emails"], Json(""));
    EXPECT_EQ(rows[0][u"Contact Verification Attempts"], Json("2"));
    EXPECT_EQ(rows[1][u"Capacity"], Json("50"));
    EXPECT_EQ(rows[1][u"Alternative Emails"], Json("x@b.example"));
    EXPECT_EQ(rows[1].size(), rows[0].size());
}

TEST(VenueRows, AnArtistsTableBearsTheNameInTheSlug) {
    EXPECT_EQ(artistNameOfSlug("12345-the-night-owls"), "The Night Owls");
    EXPECT_EQ(artistNameOfSlug("1-4_tet-x"), "4_tet X");
    EXPECT_EQ(artistNameOfSlug("12345-椎名林檎"), "椎名林檎");
    EXPECT_EQ(artistNameOfSlug("12345-"), "12345");
}

TEST(VenueRows, TheShowsOfTwoArtistsNeverShareATable) {
    const QStringList slugs{"1-low-tide", "2-low-tide", "3-discovery", "4-"};
    EXPECT_EQ(artistTable("1-low-tide", slugs, {"Low Tide"}), "Low Tide");
    EXPECT_EQ(artistTable("2-low-tide", slugs, {"Low Tide"}), "Low Tide (2)");
    EXPECT_EQ(artistTable("2-low-tide", {"2-low-tide"}, {"Low Tide (2)"}), "Low Tide (2)") << "it stays where it is";
    EXPECT_EQ(artistTable("3-discovery", slugs, {}), "Discovery (3)");
    EXPECT_EQ(artistTable("4-", slugs, {}), "4");
}

TEST(VenueRows, ARunThatWasCutShortLosesNoEarlierShow) {
    const JsonObject old{{"Date", "1"}, {"Venue", "A"}, {"Capacity", "300"}}, now{{"Date", "1"}, {"Venue", "A"}};
    const JsonObject other{{"Date", "2"}, {"Venue", "B"}};
    EXPECT_EQ(rowsWithGigs({now}, {old, other}, false), (QList<JsonObject>{now, other}));
    EXPECT_EQ(rowsWithGigs({now}, {old, other}, true), QList<JsonObject>{now});
}
