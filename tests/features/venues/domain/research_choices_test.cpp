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
