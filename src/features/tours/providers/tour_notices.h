#pragma once
// What the user has to be told of their tours. Whoever has shown it takes it out.
#include "core/state/scope.h"

inline constexpr StateProvider<QStringList> tourNoticesProvider;
