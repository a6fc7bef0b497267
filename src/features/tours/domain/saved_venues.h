#pragma once
#include "features/tours/domain/tour.h"

// With the venue in place of the saved one that has this key, or at the end of the saved ones.
Tour withSavedVenue(Tour tour, const QString &key, Venue venue);
