#pragma once
#include "features/tours/domain/venue.h"

Venue withFormerEmail(Venue venue, const Venue &before); // that of `before`, unless it's the same
