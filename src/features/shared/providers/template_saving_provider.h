#pragma once
#include "core/state/scope.h"

// The default templates are being saved into all tours: their editors wait.
inline constexpr StateProvider<bool> globalTemplateSavingProvider;
