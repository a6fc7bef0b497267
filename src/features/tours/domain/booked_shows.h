#pragma once
#include "features/tours/domain/tour.h"

// One machine may have confirmed or prepared a show while another moved it, un-confirmed it or planned anew. In what is
// joined of both, the day of a venue's schedule is a confirmed show at that venue and none of its free dates. No show is
// confirmed on a date for which nobody has confirmed it.
// A show comes back on a day that somebody has freed while the other side still has it there. It has its fee from a plan
// that knows it.
Tour withShowsAsBooked(Tour joined, const Records<TourPlan> &mine = {}, const Records<TourPlan> &theirs = {});
