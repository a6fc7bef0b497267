#pragma once
// What the user has set for all programs of his desktop. Followed while the application runs.
#include "core/state/scope.h"

bool isDesktopDark(Ref &ref);
inline constexpr Derived<bool> desktopIsDarkProvider{&isDesktopDark};

// How much larger he reads texts, where Qt doesn't know of it.
double desktopTextScale(Ref &ref);
inline constexpr Derived<double> desktopTextScaleProvider{&desktopTextScale};
