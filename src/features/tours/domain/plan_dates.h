#pragma once
#include "features/tours/domain/tour.h"

// The tour with the days of its current plan fitted to its dates: other days go, missing ones become days off, and all
// are numbered anew. When its dates were chosen one by one, only the shows on others go; the days between them stay. As
// it was when every date has its day, and when the tour has no dates.
Tour withPlanFittedToDates(Tour tour);
