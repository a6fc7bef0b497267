#include "features/venues/domain/research_artists.h"

#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

TEST(ResearchedArtists, AreThoseOfTheVenuesWithoutTheToursOwn) {
    const Tour tour{
        .artist = " Aurora ", .primaryArtistSlugs = {"12-juno-vale"}, .similarArtistSlugs = {"7-glass-harbour"}};
    const QList<Shared<Venue>> venues{shared(Venue{.artists = {"JUNO VALE ", "Glass Harbour", "Kites"}}),
                                      shared(Venue{.artists = {"aurora", "Kites", "City Search"}})};
    const ResearchedArtists found = researchedArtists(tour, venues);
    EXPECT_EQ(found.venueCount, 2);
    EXPECT_EQ(found.artistCount, 4);
    EXPECT_EQ(found.similar, QList<SimilarArtist>({{"Glass Harbour", "7-glass-harbour"}, {"Kites", ""}}));
}

TEST(ResearchedArtists, AreNamedWithTheCitiesThatHaveLedToVenues) {
    const Tour tour{
        .primaryArtistSlugs = {"12-juno-vale", "7-kites"},
        .notes = {shared(TourNote{.title = "Wizard Filter City", .content = "Oslo, Norway|Bergen, Norway"})}};
    EXPECT_EQ(analyzedSubjects(tour, {}), AnalyzedSubjects());
    const QList<Shared<Venue>> venues{shared(Venue{.location = "oslo, Oslo, Norway", .artists = {"JUNO VALE"}})};
    EXPECT_EQ(analyzedSubjects(tour, venues), (AnalyzedSubjects{{"Juno Vale"}, {"Oslo"}}));
}

TEST(ResearchedArtists, PicturesLieUnderTheNumberAlone) {
    EXPECT_EQ(artistPictureAddress("https://images.example", "42-the-band"),
              "https://images.example/images/media/profile_images/artists/42/huge_avatar");
    EXPECT_EQ(artistPictureAddress("https://images.example", "../../x"), "");
}
