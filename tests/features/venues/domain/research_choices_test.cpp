#include "features/tours/domain/tour_note.h"
#include "features/venues/domain/research_choices.h"

#include <gtest/gtest.h>

namespace {

ResearchChoices choicesIn(const QString &title, const QString &content) {
    return ResearchChoices::of({shared(TourNote{.title = title, .content = content})});
}

} // namespace

TEST(ResearchChoices, CitiesAreReadWhole) {
    const std::pair<const char *, QStringList> cases[] = {
        {"Austin, TX|Berlin, Germany", {"Austin, TX", "Berlin, Germany"}},
        {"Austin, TX|", {"Austin, TX"}},
        {"US, Austin", {"Austin"}},
        {"Germany|Berlin", {"Berlin"}},
        {"Singapore|Monaco| |Singapore", {"Singapore", "Monaco"}},
    };
    for (const auto &[content, cities] : cases)
        EXPECT_EQ(choicesIn("Wizard Filter City", content).cities, cities) << content;
    EXPECT_EQ(choicesIn("Wizard Full Searched Cities", "Berlin, Germany|Oslo").searchedCities,
              QStringList({"Berlin, Germany", "Oslo"}));
    EXPECT_TRUE(choicesIn("Wizard Filter Unknown Venue Types", " True ").includesUnknownTypes);
}

TEST(ResearchChoices, WrittenCitiesAreReadBack) {
    for (const QStringList &cities : {QStringList{"Austin, TX"}, {"Austin"}, {"Austin, TX", "Oslo"}, {}})
        EXPECT_EQ(choicesIn("Wizard Filter City", citiesAsNote(cities)).cities, cities);
}

TEST(ResearchChoices, CitiesAreSearchedAgainWhereMoreIsLookedFor) {
    struct {
        QStringList before, now;
        bool isMore;
    } const cases[] = {{{"Club"}, {"Club", "Bar"}, true}, {{"Club"}, {"Bar"}, true}, {{"Club"}, {}, true},
                       {{"Club", "Bar"}, {"Bar"}, false}, {{}, {"Club"}, false},     {{"Club"}, {"Club"}, false}};
    for (const auto &[before, now, isMore] : cases) {
        const auto choose = [](const QStringList &types) {
            return changeOfChoices([types](ResearchChoices &choices) { choices.venueTypes = types; });
        };
        const auto search = changeOfChoices([](ResearchChoices &choices) { choices.searchedCities = {"Oslo"}; });
        const Tour tour = choose(now)(search(choose(before)({})));
        EXPECT_EQ(ResearchChoices::of(tour.notes).searchedCities.isEmpty(), isMore)
            << before.join(',') << " -> " << now.join(',');
    }
    const ResearchChoices clubs{.venueTypes = {"Club"}}, clubsAndOthers{{}, {}, {"Club"}, true};
    EXPECT_TRUE(findMore(clubsAndOthers, clubs));
    EXPECT_FALSE(findMore(clubs, clubsAndOthers));
}
