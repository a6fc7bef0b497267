#pragma once
// What the venue lists of a tour show, and in which order.
#include <QStringList>

#include <optional>

enum class VenueSortBy {
    NameAZ,
    NameZA,
    CityAZ,
    CityZA,
    CapacityHighLow,
    CapacityLowHigh,
    ScoreBestToWorst,
    ScoreWorstToBest,
    TierAZ,
    TierZA,
    TypeAZ,
    TypeZA,
    Coordinates,
    AddedToTour,
    NotAddedToTour,
};
QString labelOf(VenueSortBy order, bool inSavedList = false);

enum class VenueColumn { Saved, Name, Location, Type, Mentions, Score, Tier, Coordinates, Capacity }; // of the table
inline constexpr int venueColumns = int(VenueColumn::Capacity) + 1;
QString labelOf(VenueColumn column);
bool isSortable(VenueColumn column);

struct ColumnSort {
    VenueColumn column;
    bool isAscending = true;
    bool operator==(const ColumnSort &) const = default;
};

struct VenueFilters {
    // The main list holds every venue known to the tour. Its selections say which finds of the research count, too.
    QString mainListSearchTerm;
    QStringList mainListSelectedCountries;
    QStringList mainListSelectedCities;
    QStringList mainListSelectedArtists;
    QStringList mainListSelectedSizeRanges; // labels of VenueSize, and "Not Found"
    QStringList mainListSelectedVenueTypes;
    bool mainListIncludeUnknownVenueTypes = false;
    VenueSortBy mainListSortBy = VenueSortBy::NameAZ;
    std::optional<ColumnSort> mainListColumnSort = {}; // orders what the order above leaves in the list

    QString savedListSearchTerm;
    VenueSortBy savedListSortBy = VenueSortBy::NameAZ;

    bool isMainListFiltered() const;
    bool operator==(const VenueFilters &) const = default;
};
