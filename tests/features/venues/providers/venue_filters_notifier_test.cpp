#include "features/venues/providers/venue_filters_notifier.h"

#include "features/auth/providers/auth_state_notifier.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueFilters, AChoiceIsMadeAndTakenBack) {
    Scope scope;
    scope.provide(authStateProvider, AuthState::loaded({}));
    auto &notifier = scope.notifier(venueFiltersProvider("tour"));
    const auto filters = [&scope] { return scope.read(venueFiltersProvider("tour")); };
    EXPECT_FALSE(filters().isMainListFiltered());
    notifier.toggleMainListCityFilter("Leeds");
    notifier.toggleMainListCountryFilter("Germany");
    EXPECT_EQ(filters().mainListSelectedCities, QStringList()) << "cities are chosen anew for other countries";
    notifier.toggleMainListCityFilter("Berlin");
    notifier.toggleMainListCountryFilter("Germany");
    EXPECT_EQ(filters(), VenueFilters());

    notifier.setMainListSearchTerm("club");
    notifier.setMainListSortBy(VenueSortBy::TierAZ);
    notifier.setSavedListSearchTerm("hall");
    EXPECT_TRUE(filters().isMainListFiltered());
    notifier.resetMainListFilters();
    EXPECT_EQ(filters(), VenueFilters{.savedListSearchTerm = "hall"}) << "the saved list keeps its own";
}

TEST(VenueFilters, TheLatestOrderCounts) {
    Scope scope;
    scope.provide(authStateProvider, AuthState::loaded({}));
    auto &notifier = scope.notifier(venueFiltersProvider("tour"));
    const auto column = [&scope] { return scope.read(venueFiltersProvider("tour")).mainListColumnSort; };
    notifier.sortMainListBy(VenueColumn::Capacity);
    EXPECT_EQ(column(), ColumnSort{VenueColumn::Capacity});
    notifier.sortMainListBy(VenueColumn::Capacity);
    EXPECT_EQ(column(), (ColumnSort{VenueColumn::Capacity, false}));
    notifier.sortMainListBy(VenueColumn::Score); // has no order
    notifier.sortMainListBy(VenueColumn::Name);
    EXPECT_EQ(column(), ColumnSort{VenueColumn::Name});
    notifier.setMainListSortBy(VenueSortBy::NameAZ);
    EXPECT_EQ(column(), std::nullopt);
}

} // namespace
