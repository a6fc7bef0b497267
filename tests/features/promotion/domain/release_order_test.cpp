#include "features/promotion/domain/release_order.h"

#include "features/artists/domain/artist.h"
#include "features/itinerary/sample_itinerary.h"
#include "features/papers/domain/tour_papers.h"

#include <gtest/gtest.h>

namespace {

const Instant now = DateTime(QDate(2026, 2, 20), QTime(9, 30)).instant();

Tour northTour(const ItineraryDays &days) {
    Tour tour = sampleTour(days);
    tour.name = "North";
    return tour;
}

TEST(ReleaseOrderTest, AShowHasAReleaseOfItsOwnWhileThePlanHasIt) {
    Tour tour = northTour({show(3, "Hall", "Leeds"), day(4, travelDay), show(5, "Club", "York")});
    tour.savedVenues << shared(Venue{.venueName = " hall", .location = "LEEDS ", .venueId = "7"});
    tour.savedVenues.removeFirst();
    const ReleaseOrder order{.isForShow = true, .show = showKey(*showsIn(tour)[0])};
    const SavedPressRelease release = releaseFor(showOf(order, tour), tour, "News", now);
    EXPECT_EQ(release.title, "Press Release for Hall - Mar 3, 2026");
    EXPECT_EQ(release.clientId, "id-7") << "names differ by case and blanks only";
    EXPECT_EQ(release.id, now.milliseconds());
    EXPECT_EQ(release.issuedStatus, "not_issued");

    tour = northTour({show(6, "Hall", "Leeds")});
    EXPECT_FALSE(showOf(order, tour)) << "it was moved";
    EXPECT_EQ(releaseFor(showOf(order, tour), tour, "News", now).title, "Press Release for North - Feb 20, 2026");
    EXPECT_FALSE(releaseFor(nullptr, tour, "News", now).clientId);
}

TEST(ReleaseOrderTest, ATourNeedsShowsFirst) {
    EXPECT_EQ(obstacleTo({}, Tour()), "Please confirm the tour first.");
    EXPECT_EQ(obstacleTo({}, northTour({day(3, travelDay), day(4, dayOff)})),
              "Please add some shows to the tour first.");
    EXPECT_EQ(obstacleTo({}, northTour({show(3, "Hall", "Leeds")})), "");
    EXPECT_EQ(obstacleTo({.isForShow = true}, Tour()), "");
}

TEST(ReleaseOrderTest, JournalistsGetAnAddressThatIsOne) {
    Tour tour = northTour({show(3, "Hall", "Leeds")});
    for (const char *right : {"", " ", "press@north.example "}) {
        tour.mediaContactEmail = right;
        EXPECT_EQ(obstacleTo({}, tour), "") << right;
    }
    tour.mediaContactEmail = "keine-adresse";
    for (const bool isForShow : {false, true})
        EXPECT_EQ(obstacleTo({.isForShow = isForShow}, tour),
                  "\"keine-adresse\" isn't an email address. Please correct \"Contact Email\" first.");
}

TEST(ReleaseOrderTest, TheRosterKnowsTheArtistBetterWhereItSaysSomething) {
    Tour tour{.artistId = "a", .artistGenre = "Folk", .artistBio = "Old"};
    const auto artist = shared(Artist{.id = "a", .genre = " ", .bio = "New"});
    const Tour described = withArtistDetails(tour, {artist});
    EXPECT_EQ(described.artistGenre, "Folk");
    EXPECT_EQ(described.artistBio, "New");
    tour.artistId = "b";
    EXPECT_EQ(withArtistDetails(tour, {artist}).artistBio, "Old");
    tour.artist = "Neue Band"; // typed into the tour, described later
    const auto band = shared(Artist{.id = "n", .name = "Neue Band", .bio = "Three sisters."});
    EXPECT_EQ(withArtistDetails(tour, {artist, band}).artistBio, "Three sisters.");
}

TEST(ReleaseOrderTest, TheArtistBeforeHimLeavesNothingInARelease) {
    const Tour tour{.artist = "Neue Band", .artistId = "n", .artistGenre = "Folk", .artistBio = "Juno sings."};
    const auto juno = shared(Artist{.id = "j", .name = "Juno Vale", .bio = "Juno sings."}),
               band = shared(Artist{.id = "n", .name = "Neue Band", .bio = ""});
    const Tour described = withArtistDetails(tour, {juno, band});
    EXPECT_FALSE(described.artistBio || described.artistGenre);
    EXPECT_EQ(withArtistDetails(tour, {band}).artistBio, "Juno sings.") << "nobody else is known for it";
}

TEST(ReleaseOrderTest, ANewTextHitsTheReleaseThatIsMeant) {
    const SavedPressRelease first{.id = 5, .title = "A", .createdAt = march(1)},
        second{.id = 5, .title = "B", .createdAt = march(2)}; // of two machines
    Tour tour;
    tour.savedPressReleases = {shared(first), shared(second)};
    tour = withReleaseText(tour, second, "new");
    EXPECT_EQ(tour.savedPressReleases[0]->content, "");
    EXPECT_EQ(tour.savedPressReleases[1]->content, "new");

    tour.savedPressReleases = {shared(first)};
    tour = withReleaseText(tour, second, "rescued");
    ASSERT_EQ(tour.savedPressReleases.size(), 2);
    EXPECT_EQ(tour.savedPressReleases[0]->content, "rescued");
    EXPECT_EQ(*tour.savedPressReleases[1], first) << "it only has the same id";

    tour.savedPressReleases.clear();
    tour = withReleaseText(tour, second, "newer");
    ASSERT_EQ(tour.savedPressReleases.size(), 1) << "it was deleted elsewhere while the user wrote";
    EXPECT_EQ(tour.savedPressReleases[0]->content, "newer");
    EXPECT_EQ(withNewRelease(tour, first).savedPressReleases[0]->id, 6);
}

} // namespace
