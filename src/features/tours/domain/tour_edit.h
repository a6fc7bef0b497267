#pragma once
#include "features/tours/domain/tour.h"

// The tour with these members of its local encoding in place of its own. The days of its plan follow its dates.
Tour withEdit(const Tour &tour, const JsonObject &changes);
