#pragma once
// How the user narrows and sorts the venue lists of a tour. It lasts until the program or the session ends.
#include "core/state/scope.h"
#include "features/venues/domain/venue_filters.h"

class VenueFiltersNotifier : public Notifier<VenueFilters> {
public:
    explicit VenueFiltersNotifier(Ref &ref, const QString &tourId);

    void setMainListSearchTerm(const QString &text);
    void setMainListSortBy(VenueSortBy order);
    void sortMainListBy(VenueColumn column);                  // once more turns the order round
    void toggleMainListCountryFilter(const QString &country); // cities are chosen anew
    void toggleMainListCityFilter(const QString &city);
    void toggleMainListArtistFilter(const QString &artist);
    void toggleMainListSizeRangeFilter(const QString &label);
    void toggleMainListVenueTypeFilter(const QString &type);
    void resetMainListFilters();

    void setSavedListSearchTerm(const QString &text);
    void setSavedListSortBy(VenueSortBy order);

private:
    void toggle(QStringList VenueFilters::*selection, const QString &value);
};

inline constexpr NotifierFamily<VenueFiltersNotifier> venueFiltersProvider; // by tour id
