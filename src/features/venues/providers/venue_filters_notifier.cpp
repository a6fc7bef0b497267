#include "features/venues/providers/venue_filters_notifier.h"

#include "features/auth/providers/auth_state_notifier.h"

VenueFiltersNotifier::VenueFiltersNotifier(Ref &ref, const QString &) : Notifier(ref, {}) {
    ref.watch(signedInUserIdProvider);
}

void VenueFiltersNotifier::toggle(QStringList VenueFilters::*selection, const QString &value) {
    change([&](VenueFilters &filters) {
        if (!(filters.*selection).removeOne(value)) filters.*selection << value;
    });
}

void VenueFiltersNotifier::setMainListSearchTerm(const QString &text) {
    change([&text](VenueFilters &filters) { filters.mainListSearchTerm = text; });
}

void VenueFiltersNotifier::setMainListSortBy(VenueSortBy order) {
    change([order](VenueFilters &filters) {
        filters.mainListSortBy = order;
        filters.mainListColumnSort = {};
    });
}

void VenueFiltersNotifier::sortMainListBy(VenueColumn column) {
    if (!isSortable(column)) return;
    change([column](VenueFilters &filters) {
        auto &sort = filters.mainListColumnSort;
        sort = ColumnSort{column, !sort || sort->column != column || !sort->isAscending};
    });
}

void VenueFiltersNotifier::toggleMainListCountryFilter(const QString &country) {
    toggle(&VenueFilters::mainListSelectedCountries, country);
    change([](VenueFilters &filters) { filters.mainListSelectedCities.clear(); });
}

void VenueFiltersNotifier::toggleMainListCityFilter(const QString &city) {
    toggle(&VenueFilters::mainListSelectedCities, city);
}

void VenueFiltersNotifier::toggleMainListArtistFilter(const QString &artist) {
    toggle(&VenueFilters::mainListSelectedArtists, artist);
}

void VenueFiltersNotifier::toggleMainListSizeRangeFilter(const QString &label) {
    toggle(&VenueFilters::mainListSelectedSizeRanges, label);
}

void VenueFiltersNotifier::toggleMainListVenueTypeFilter(const QString &type) {
    toggle(&VenueFilters::mainListSelectedVenueTypes, type);
}

void VenueFiltersNotifier::resetMainListFilters() {
    setState({.savedListSearchTerm = state().savedListSearchTerm, .savedListSortBy = state().savedListSortBy});
}

void VenueFiltersNotifier::setSavedListSearchTerm(const QString &text) {
    change([&text](VenueFilters &filters) { filters.savedListSearchTerm = text; });
}

void VenueFiltersNotifier::setSavedListSortBy(VenueSortBy order) {
    change([order](VenueFilters &filters) { filters.savedListSortBy = order; });
}
