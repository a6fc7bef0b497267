#pragma once
#include "core/state/scope.h"
#include "features/tours/domain/background_tour_state.h"

inline constexpr StateProvider<BackgroundTourState> backgroundTourProvider;
