#pragma once
// What the dashboard speaks of more than once has the same icon each time.
#include "core/theme/icons.h"

namespace DashboardIcon {
inline constexpr AppIcon tours = AppIcon::bus;
inline constexpr AppIcon shows = AppIcon::show;
inline constexpr AppIcon venues = AppIcon::place;
} // namespace DashboardIcon
