#pragma once
// Looks up what is missing of a tour's venues: places on the map, capacities, contacts and free dates; for one venue from
// its row or card, or for a whole list. What is found is stored at once and stays when the rest is stopped.
//
//     const QString problem = co_await scope.notifier(venueLookupsProvider(tourId)).fetchCapacityForVenue(venue);
//     if (!problem.isEmpty()) ToastHelper::showErrorToast(this, problem);
#include "core/async/task.h"
#include "features/tours/domain/tour.h"
#include "features/work/providers/long_work.h"

struct FoundCapacity;
struct FoundContact;

struct VenueLookups { // keys of venues
    QStringList loadingLocationKeys, loadingCapacityKeys, loadingContactKeys;
    QStringList failedCapacityFetchKeys; // looked up, and nothing was found
    bool operator==(const VenueLookups &) const = default;
};

class VenueLookupsNotifier : public Notifier<VenueLookups> {
public:
    VenueLookupsNotifier(Ref &ref, QString tourId);

    // They tell what went wrong, else nothing.
    Task<QString> fetchLocationForVenue(Shared<Venue> venue);
    Task<QString> fetchCapacityForVenue(Shared<Venue> venue);
    Task<QString> fetchContact(Shared<Venue> venue);

    // Each is a LongWork: see below.
    Task<> fetchAllLocations(QList<Shared<Venue>> venues);
    Task<> fetchAllCapacities(QList<Shared<Venue>> venues);
    Task<int> checkAvailabilityForAllSavedVenues(); // how many learned their free dates

private:
    using LookUp = Task<> (VenueLookupsNotifier::*)(Shared<Venue> venue);
    Task<QString> lookUp(QStringList VenueLookups::*marks, Shared<Venue> venue, LookUp work);
    Task<> findLocation(Shared<Venue> venue);
    Task<> findCapacity(Shared<Venue> venue);
    Task<> findContact(Shared<Venue> venue);
    template<class Found> Task<> store(Shared<Venue> venue, QList<Found> found);
    void remember(const QList<FoundCapacity> &found);

    const QString userId, tourId;
};

// By tour id.
inline constexpr NotifierFamily<VenueLookupsNotifier> venueLookupsProvider;
inline constexpr NotifierFamily<LongWork> locationWorkProvider;
inline constexpr NotifierFamily<LongWork> capacityWorkProvider;
inline constexpr NotifierFamily<LongWork> availabilityWorkProvider;
