#pragma once
#include "features/tours/domain/sides.h"
#include "features/tours/domain/tour.h"

// One machine may have confirmed or prepared a show while another moved it, un-confirmed it or planned anew. In what is
// joined of both, a show is confirmed on the date that somebody agreed to and nobody who knew of it has given up. That
// is the day of its venue's schedule, and none of its free dates.
// A show that only its venue knows of comes back on a day that somebody has freed. It has its fee from a plan that
// knows it.
Tour withShowsAsBooked(Tour joined, const SidesOf<Records<TourPlan>> &plans = {});
