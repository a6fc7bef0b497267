#pragma once
#include "features/tours/domain/tour.h"

// One machine may have confirmed or prepared a show while another moved it, un-confirmed it or planned anew. In what is
// joined of both, the day of a venue's schedule is a confirmed show at that venue and none of its free dates.
// A show that comes back on a day that somebody had freed has its fee from one of the others, who still know it.
Tour withShowsAsBooked(Tour joined, const Records<TourPlan> &others = {});
