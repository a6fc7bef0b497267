#pragma once
#include "features/tours/domain/tour.h"

// The orders of the venue lists.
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

// The planning of one tour as its screens show it. Sets of texts keep the order in which they were filled; keys are
// those of venues.
struct PlanTabState {
    QList<Shared<Venue>> venueSummary; // every venue known to the tour
    bool isLoading = true;
    QString errorMessage;   // stays until an operation that may set it begins anew
    QString transientError; // shown once, then taken back with dismissError()

    // Research.
    bool isCollectingData = false;
    QString agentStatus = "Agent is idle.";
    double collectionProgress = 0; // to 1, like all progress here
    QStringList enabledArtistSlugs;
    QStringList enabledCityNames;
    QStringList searchedCityNames;
    QStringList wizardSelectedVenueTypes;
    bool wizardIncludeUnknownVenueTypes = false;

    // Capacities, places and contacts.
    bool isFetchingCapacities = false;
    bool isFetchingLocations = false;
    QString fetchMessage;
    double fetchPercentage = 0;
    QStringList loadingCapacityKeys;
    QStringList failedCapacityFetchKeys;
    QStringList loadingLocationKeys;
    QStringList loadingContactKeys;
    QStringList savingVenueKeys;
    bool isExporting = false;
    bool isImporting = false;

    // Another venue for one day.
    bool isReplacingVenue = false;
    std::optional<qint64> replacingDay;
    std::optional<qint64> candidatesDay;
    std::optional<QString> candidatesLocation;
    QList<Shared<Venue>> replacementCandidates;

    // The main venue list and the saved venues.
    QString mainListSearchTerm;
    QStringList mainListSelectedCountries;
    QStringList mainListSelectedCities;
    QStringList mainListSelectedArtists;
    QStringList mainListSelectedSizeRanges;
    QStringList mainListSelectedVenueTypes;
    bool mainListIncludeUnknownVenueTypes = false;
    VenueSortBy mainListSortBy = VenueSortBy::NameAZ;
    QString savedListSearchTerm;
    VenueSortBy savedListSortBy = VenueSortBy::NameAZ;

    // Itineraries.
    Shared<TourPlan> currentTourPlan;
    QList<Shared<TourPlan>> savedTourPlans; // earlier ones, oldest first
    bool isPlanningRoute = false;

    // Free dates.
    QStringList checkingAvailabilityKeys;
    bool isBulkCheckingAvailability = false;
    int bulkAvailabilityChecked = 0;
    int bulkAvailabilityTotal = 0;

    bool isMainListFiltered() const;
    bool operator==(const PlanTabState &) const = default;
};
