#pragma once
// The file that goes along with the booking inquiries of a tour: its path, or nothing. It is forgotten when the tour's
// Plan tab goes.
#include "core/state/scope.h"

inline constexpr StateFamily<QString> promoPackProvider{whileWatched}; // by tour id
