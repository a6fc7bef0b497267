#include "features/artists/domain/artist.h"
#include "features/tours/domain/new_tour.h"

#include <gtest/gtest.h>

TEST(NewTour, IsReadAsTheTourThatWasTold) {
    const NewTour told{.name = "North",
                       .artist = {.id = "a", .name = "Aurora", .imageUrl = "https://images.example/a.png"},
                       .dates = withDays({}, {{2026, 4, 1}, {2026, 4, 3}})};
    const JsonObject fields = told.fields();
    EXPECT_EQ(fields.size(), 15);
    const Tour tour = Tour::fromMap(Json(fields));
    EXPECT_EQ(tour.name, "North");
    EXPECT_EQ(tour.artistId, "a");
    EXPECT_EQ(tour.artistImageUrl, "https://images.example/a.png");
    EXPECT_EQ(tourDates(tour), QList<QDate>({{2026, 4, 1}, {2026, 4, 2}, {2026, 4, 3}}));
}

TEST(NewTour, ItsNameIsItsOwnAndItsArtistMayBeKnown) {
    const TourRefs tours{shared(Tour{.id = "1", .name = "North "})};
    EXPECT_EQ(tourNameProblem("  ", tours), "Please enter a tour name");
    EXPECT_EQ(tourNameProblem("NORTH", tours), "A tour with this name already exists");
    EXPECT_EQ(tourNameProblem("South", tours), "");

    const QList<Shared<Artist>> artists{shared(Artist{.id = "a", .name = "Aurora"})};
    EXPECT_EQ(artistNamed(" aurora", artists).id, "a");
    EXPECT_EQ(artistNamed("Borealis ", artists).name, "Borealis");
}
