#pragma once
#include "core/state/provider.h"
#include "features/venues/domain/venue_pins.h"

// The full colour of the pins on every map of venues, until the program ends.
inline constexpr StateProvider<QColor> mapPinColorProvider{[] { return QColor(venuePinColors.front().color); }};
