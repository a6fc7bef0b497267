#include "features/venues/domain/venue_removal.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"

Tour withoutVenue(Tour tour, const Shared<Venue> &venue) {
    tour = withVenueRemoved(std::move(tour), venue->key());
    if (venue->venueId.startsWith("manual_") || venue->venueId.startsWith("imported_")) return tour;
    Venue candidate = *venue;
    candidate.confirmedSchedule = nullptr;
    return withDiscoveredVenues(std::move(tour), {shared(std::move(candidate))});
}

Tour withVenueBack(Tour tour, const Shared<Venue> &venue) {
    const auto isBack = [key = venue->key()](const auto &saved) { return saved->key() == key; };
    if (std::ranges::any_of(tour.savedVenues, isBack)) return tour; // somebody has saved it again and worked on it
    Venue open = *venue;
    open.confirmedSchedule = nullptr;
    tour = withSavedVenues(std::move(tour), {shared(std::move(open))});
    return withVenueChange(std::move(tour), venue->key(),
                           [&venue](Venue &saved) { saved.confirmedSchedule = venue->confirmedSchedule; });
}
