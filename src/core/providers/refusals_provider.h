#pragma once
// How often the web service has refused the signed-in user something. With each time his rights may be others than those
// that are known here.
#include "core/state/scope.h"

inline constexpr StateProvider<int> refusalsProvider;
