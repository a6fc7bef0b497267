#pragma once
// Which itinerary of a tour is in use. What is booked stays booked: a show is confirmed exactly as long as its venue has
// a schedule, whichever plan is in use.
#include "features/itinerary/domain/itinerary_days.h"

Tour withPlanInUse(Tour tour, const DateTime &madeAt); // of the archive; the one in use so far joins it

// The new plan comes into use. Booked shows are on their days in it, whatever it says of them; a show that it had in
// such a place, or another day for the same venue, makes room.
Tour withNewPlan(Tour tour, TourPlan plan);
