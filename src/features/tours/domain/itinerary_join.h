#pragma once
// The itineraries of a tour, of which the last one is in use.
#include "features/tours/domain/sides.h"

Json joinPlans(const Sides &plans);
Json::List mergePlans(const Json::List &mine, const Json::List &theirs); // when nobody knows what both had in common
