#include "features/artists/domain/artist_roster.h"

#include <gtest/gtest.h>

namespace {

const Shared<Artist> aurora = shared(Artist{.id = "a", .name = "Aurora"});
const Shared<Artist> brass = shared(Artist{.id = "b", .name = "Brass Hour", .isArchived = true});

TEST(ArtistRoster, ANameIsNeededAndTakenOnce) {
    constexpr auto taken = "An artist with this name already exists";
    const struct {
        QString id, name, problem;
    } cases[] = {
        {"new", "Nova", {}},        {"new", "  ", "Name is required"},
        {"new", " aurora ", taken}, {"new", "BRASS HOUR", taken},
        {"a", "AURORA", {}},        {"a", "Brass Hour", taken},
    };
    for (const auto &[id, name, problem] : cases)
        EXPECT_EQ(artistNameProblem({.id = id, .name = name}, {aurora, brass}), problem) << name.toStdString();
}

TEST(ArtistRoster, ARenamedArtistIsListedOnce) {
    const auto underOldName = shared(Artist{.id = "a", .name = "Aurora Trio"}); // as a tour has it
    const ArtistRoster roster = rosterOf({aurora, brass, underOldName});
    EXPECT_EQ(roster.active, QList{aurora});
    EXPECT_EQ(roster.archived, QList{brass});
}

TEST(ArtistRoster, ALetterStandsForTheMissingPicture) {
    EXPECT_EQ(initialOf({.name = "åke"}), "Å");
    EXPECT_EQ(initialOf({.name = "🎸 Riot"}), "🎸");
    EXPECT_EQ(initialOf({.name = ""}), "?");
}

} // namespace
