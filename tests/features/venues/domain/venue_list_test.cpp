#include "features/tours/domain/venue.h"
#include "features/venues/domain/venue_list.h"

#include <gtest/gtest.h>

namespace {

QList<Shared<Venue>> venues() {
    return {shared(Venue{.venueName = "blue room",
                         .location = "Leeds, UK",
                         .artists = {"Low Tide"},
                         .capacity = "450",
                         .venueType = "Night club",
                         .relativeScore = 70}),
            shared(Venue{.venueName = "Arena",
                         .location = "Austin, TX",
                         .artists = {"City Search"},
                         .capacity = "9,000",
                         .venueTier = "B"}),
            shared(Venue{.venueName = "Cellar", .location = "York, UK", .capacity = "N/A", .venueTier = "a"})};
}

QString names(const VenueFilters &filters) {
    const auto all = venues();
    QStringList names;
    for (const auto &venue : VenueList(all, {all[1]}).shown(filters)) names << venue->venueName.left(1).toUpper();
    return names.join("");
}

} // namespace

TEST(VenueListTest, FiltersNarrowIt) {
    EXPECT_EQ(names({}), "ABC");
    EXPECT_EQ(names({.mainListSearchTerm = "UK"}), "BC");
    EXPECT_EQ(names({.mainListSelectedCountries = {"United States"}}), "A");
    EXPECT_EQ(names({.mainListSelectedCities = {"York", "Leeds"}}), "BC");
    EXPECT_EQ(names({.mainListSelectedArtists = {"Low Tide"}}), "B");
    EXPECT_EQ(names({.mainListSelectedSizeRanges = {"Not Found", "Small (301-500)"}}), "BC");
    EXPECT_EQ(names({.mainListSelectedVenueTypes = {"club"}}), "B");
    EXPECT_EQ(names({.mainListSelectedVenueTypes = {"club"}, .mainListIncludeUnknownVenueTypes = true}), "ABC");
}

TEST(VenueListTest, WhatIsUnknownComesLast) {
    const std::pair<VenueSortBy, const char *> cases[]{
        {VenueSortBy::NameZA, "CBA"},           {VenueSortBy::CityAZ, "ABC"},
        {VenueSortBy::CapacityHighLow, "ABC"},  {VenueSortBy::CapacityLowHigh, "CBA"},
        {VenueSortBy::ScoreBestToWorst, "BAC"}, {VenueSortBy::TierAZ, "CAB"},
        {VenueSortBy::TierZA, "ACB"},           {VenueSortBy::AddedToTour, "A"},
        {VenueSortBy::NotAddedToTour, "BC"},
    };
    for (const auto &[order, shown] : cases) EXPECT_EQ(names({.mainListSortBy = order}), shown) << int(order);
}

TEST(VenueListTest, AColumnSortsWhatTheOrderLeaves) {
    const std::pair<ColumnSort, const char *> cases[]{
        {{VenueColumn::Name}, "ACB"}, // upper case comes first
        {{VenueColumn::Name, false}, "BCA"}, {{VenueColumn::Location}, "ABC"},
        {{VenueColumn::Type}, "ACB"}, // without one: as they were found
        {{VenueColumn::Capacity}, "CBA"},
    };
    for (const auto &[sort, shown] : cases)
        EXPECT_EQ(names({.mainListColumnSort = sort}), shown) << int(sort.column) << sort.isAscending;
    EXPECT_EQ(
        names({.mainListSortBy = VenueSortBy::NotAddedToTour, .mainListColumnSort = ColumnSort{VenueColumn::Name}}),
        "CB");
}

TEST(VenueListTest, WhatTheUserHasInSightStaysTogether) {
    const auto named = [](const QString &name, const QString &capacity = "100") {
        return shared(Venue{.venueName = name, .location = "Leeds", .capacity = capacity});
    };
    const auto b = named("B"), d = named("D"), f = named("F"), h = named("H");
    const auto held = [](const QList<Shared<Venue>> &known, const QList<Shared<Venue>> &inSight,
                         const VenueFilters &filters = {}) {
        const VenueList list(known, {});
        const HeldVenues held = list.holding(inSight, list.shown(filters));
        QStringList names;
        for (const auto &venue : held.venues) names << venue->venueName;
        return names.insert(held.first, ">"), names.join("");
    };
    EXPECT_EQ(held({b, d, f, h, named("A"), named("E"), named("I")}, {d, f}), "AB>DFEHI") << "others come";
    EXPECT_EQ(held({b, f, h}, {d, f}), "B>FH") << "one is gone";
    EXPECT_EQ(held({b, named("D", "9"), f, h}, {d, f}, {.mainListSortBy = VenueSortBy::CapacityHighLow}), "B>DFH")
        << "one would stand at the end now";
    EXPECT_EQ(held({b, named("D", "9"), f, h}, {d, f}, {.mainListSelectedSizeRanges = {"Not Found"}}), ">DF")
        << "what no longer passes stays as long as it is in sight";
    EXPECT_EQ(held({b, d}, {}), ">BD");
}

TEST(VenueListTest, OffersWhatTheVenuesHave) {
    const VenueFilterOptions options = VenueList(venues(), {}).options({"UK"});
    EXPECT_EQ(options.artists, QStringList("Low Tide"));
    EXPECT_EQ(options.countries, QStringList({"TX", "UK"}));
    EXPECT_EQ(options.cities, QStringList({"Leeds", "York"}));
    EXPECT_EQ(options.sizeRanges.size(), 9);
    EXPECT_EQ(options.venueTypes.size(), 1);
}
