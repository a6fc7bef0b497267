#pragma once
// The texts that users write about a day, for the fields that store them: see TourTextField. They go with their show when
// others move it meanwhile, and stay in the itinerary that they were written for.
#include "features/tours/presentation/tour_text.h"

TourText noteOfDay(const Tour &tour, qint64 day);
TourText publicDescriptionOfDay(const Tour &tour, qint64 day);
