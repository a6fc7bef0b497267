#pragma once
// When the user came back to the window after a pause: others may have changed what it shows.
#include "core/state/scope.h"
#include "core/values/instant.h"

inline constexpr StateProvider<Instant> lastReturnProvider;
