#include "features/tours/domain/tour_listing.h"

#include "features/artists/domain/artist.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Shared<Tour> tour(const QString &id, const QString &name, const QString &owner = {}) {
    Tour tour{.id = id, .name = name};
    if (!owner.isEmpty()) tour.ownerId = owner;
    return shared(tour);
}

QStringList idsOf(const TourRefs &tours) {
    QStringList ids;
    for (const auto &each : tours) ids << each->id;
    return ids;
}

} // namespace

TEST(TourListing, OfEqualToursTheLatestStaysAtTheFirstPlace) {
    const TourRefs tours{tour("tour_1700000000000", "North"), tour("tour_5", "South"),
                         tour("tour_1700000000001", " north "), tour("x", "SOUTH")};
    EXPECT_EQ(idsOf(withoutDuplicates(tours)), QStringList({"tour_1700000000001", "tour_5"}));
}

TEST(TourListing, ToursOfTwoArtistsAreTwoAlsoWithoutTheirIds) {
    const auto of = [](const char *id, const char *artist) {
        return shared(Tour{.id = id, .name = "Summer Tour", .artist = artist});
    };
    EXPECT_EQ(idsOf(withoutDuplicates({of("1", "Juno Vale"), of("2", "Glass Harbour"), of("3", "juno vale")})),
              QStringList({"3", "2"}));
}

TEST(TourListing, HoldsWhatListsNeedOfATour) {
    const auto reopened = shared(ShowSchedule{.status = "draft", .isReopened = true});
    const auto whole =
        shared(Tour{.id = "1",
                    .savedVenues = {shared(Venue{.venueName = "A", .location = "Leeds", .about = "Loud"}),
                                    shared(Venue{.venueName = "B", .confirmedSchedule = reopened})},
                    .discoveredVenues = {shared(Venue{.venueName = "C"})},
                    .notes = {shared(TourNote{.title = "Bus"})},
                    .documents = {shared(SavedDocument{.documentName = "Rider", .content = "Long"})}});
    const auto listed = asListed(whole);
    ASSERT_EQ(listed->savedVenues.size(), 2);
    EXPECT_EQ(listed->savedVenues[0]->location, "Leeds");
    EXPECT_EQ(listed->savedVenues[0]->about, std::nullopt);
    EXPECT_EQ(reopenedShows(*listed, *whole), QStringList()) << "it would be told again and again";
    EXPECT_TRUE(listed->discoveredVenues.isEmpty());
    EXPECT_EQ(listed->notes, whole->notes);
    EXPECT_EQ(listed->documents[0]->documentName, "Rider");
    EXPECT_EQ(listed->documents[0]->content, "");
}

TEST(TourListing, AGuestSeesWhatTheWorkspaceShows) {
    AppUser user;
    user.id = "9";
    user.assignedTours = {"a", "b", "c"};
    const TourRefs tours{tour("a", "A", "1"), tour("b", "B", "2"),     tour("c", "C"),
                         tour("own", "Own"),  tour("his", "His", "9"), tour("taken", "Taken", "1")};
    EXPECT_EQ(idsOf(toursIn({}, user, tours)), QStringList({"own", "his"}));
    EXPECT_EQ(idsOf(toursIn({true, "1"}, user, tours)), QStringList({"a", "c"}));
    EXPECT_EQ(idsOf(toursIn({true, {}}, user, tours)), QStringList({"a", "b", "c"}));
    user.assignedTours.clear();
    EXPECT_TRUE(toursIn({true, "1"}, user, tours).isEmpty());
}

TEST(TourListing, ArtistsOfToursJoinThoseOfTheSettings) {
    const auto known = shared(Artist{.id = "1", .name = "Band A"});
    const auto toured = [](const QString &artist) { return shared(Tour{.id = "t", .name = "x", .artist = artist}); };
    const auto artists = offeredArtists({known}, {toured("band a"), toured("Band B"), toured("BAND B"), toured("")});
    ASSERT_EQ(artists.size(), 2);
    EXPECT_EQ(artists[0], known);
    EXPECT_EQ(artists[1]->name, "Band B");
}

TEST(TourListing, ArtistsThatWereTypedIntoOneTourAreDifferentOnes) {
    const Tour first{.id = "t", .artist = "Juno Vale"}, next{.id = "t", .artist = "Neue Band", .artistId = "t"};
    const auto offered = [](const Tour &tour, const QList<Shared<Artist>> &known) {
        return offeredArtists(known, {shared(tour)}).last();
    };
    const auto juno = offered(first, {});
    const auto band = offered(next, {juno});
    EXPECT_EQ(band->name, "Neue Band");
    EXPECT_NE(band->id, juno->id);
    EXPECT_EQ(offered(next, {})->id, band->id) << "also on another computer";
}

TEST(TourListing, NobodyIsOfferedWithTheStoryOfTheArtistBeforeHim) {
    const auto juno =
        shared(Artist{.id = "j", .name = "Juno Vale", .imageUrl = "https://cdn/juno.png", .bio = "Sings."});
    const auto bandWith = [&](const QString &picture, const QString &bio) {
        const Tour tour{
            .id = "t", .artist = "Neue Band", .artistImageUrl = picture, .artistGenre = "Folk", .artistBio = bio};
        return *offeredArtists({juno}, {shared(tour)}).last();
    };
    EXPECT_EQ(bandWith("", "Three sisters.").bio, "Three sisters.");
    for (const Artist &band : {bandWith("", "Sings. "), bandWith("https://cdn/juno.png", "She sang.")}) {
        EXPECT_EQ(band.name, "Neue Band");
        EXPECT_FALSE(band.bio || band.imageUrl || band.genre);
    }
}

TEST(TourListing, ToursKnowTheirArtistByNameOrId) {
    const struct {
        QString artist;
        std::optional<QString> artistId;
        bool isLinked;
    } cases[] = {{"aurora", {}, true}, {"Aurora Trio", "a", true}, {"Aurora Trio", "b", false}, {"", {}, false}};
    for (const auto &[artist, artistId, isLinked] : cases)
        EXPECT_EQ(isOnTour({.id = "a", .name = "Aurora"}, {shared(Tour{.artist = artist, .artistId = artistId})}),
                  isLinked)
            << artist.toStdString();
}
