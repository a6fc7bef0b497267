#include "features/tours/domain/saved_venues.h"

Tour withSavedVenue(Tour tour, const QString &key, Venue venue) {
    const auto hasKey = [&key](const Shared<Venue> &saved) { return saved->key() == key; };
    const auto place = std::find_if(tour.savedVenues.begin(), tour.savedVenues.end(), hasKey);
    if (place == tour.savedVenues.end())
        tour.savedVenues << shared(std::move(venue));
    else
        *place = shared(std::move(venue));
    return tour;
}
