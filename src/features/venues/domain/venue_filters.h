#pragma once
// What the venue lists of a tour show, and in which order.
#include <QStringList>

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

    QString savedListSearchTerm;
    VenueSortBy savedListSortBy = VenueSortBy::NameAZ;

    bool isMainListFiltered() const;
    bool operator==(const VenueFilters &) const = default;
};
