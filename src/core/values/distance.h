#pragma once
#include "core/values/route.h"

#include <optional>

// Along the surface of the earth, by Vincenty's formula. None for the few pairs of nearly opposite places where it
// finds no answer.
std::optional<double> distanceInMetres(const GeoPoint &from, const GeoPoint &to);
