#pragma once
// The venues of a tour: those that were saved, with their shows, and those that were only found.
#include "features/tours/domain/sides.h"

QString venueKey(const Json &venue); // like Venue::key()
Json joinSavedVenues(const Sides &venues);

// Candidates are only ever found: all of both sides, except those that have been saved since.
Json::List joinDiscoveredVenues(const Sides &venues, const Json::List &saved);
