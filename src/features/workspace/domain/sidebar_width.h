#pragma once
#include <algorithm>

inline constexpr int sidebarHandleWidth = 6;

struct SidebarWidth {
    static constexpr double narrowest = 200;
    // The workspace beside it keeps 400 pixels.
    static double widest(double window) { return std::clamp(window - 400 - sidebarHandleWidth, narrowest, 600.0); }
    static double fitted(double width, double window) { return std::clamp(width, narrowest, widest(window)); }
};
