#include "features/venues/domain/venue_filters.h"

QString labelOf(VenueSortBy order, bool inSavedList) {
    constexpr std::array labels{
        "Name (A-Z)",          "Name (Z-A)",         "City (A-Z)",         "City (Z-A)",    "Capacity (High-Low)",
        "Capacity (Low-High)", "Score (Best-Worst)", "Score (Worst-Best)", "Tier (A-Z)",    "Tier (Z-A)",
        "Type (A-Z)",          "Type (Z-A)",         "Coordinates",        "Added to Tour", "Not Added to Tour",
    };
    if (inSavedList && order == VenueSortBy::AddedToTour) return "In Itinerary";
    if (inSavedList && order == VenueSortBy::NotAddedToTour) return "Not in Itinerary";
    return QString::fromLatin1(labels[size_t(order)]);
}

QString labelOf(VenueColumn column) {
    constexpr std::array labels{"", "Venue", "Location", "Type", "Mentions", "Score", "Tier", "Coords", "Capacity"};
    return QString::fromLatin1(labels[size_t(column)]);
}

bool isSortable(VenueColumn column) {
    using Column = VenueColumn;
    return column == Column::Name || column == Column::Location || column == Column::Type ||
           column == Column::Mentions || column == Column::Capacity;
}

bool VenueFilters::isMainListFiltered() const {
    return !mainListSearchTerm.isEmpty() || !mainListSelectedCountries.isEmpty() || !mainListSelectedCities.isEmpty() ||
           !mainListSelectedArtists.isEmpty() || !mainListSelectedSizeRanges.isEmpty() ||
           !mainListSelectedVenueTypes.isEmpty();
}
