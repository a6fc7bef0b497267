#pragma once
#include <QRect>

inline constexpr QSize smallestWindow(400, 600);

// Where the window opens: in the middle of the display, over 85 % of its width and height.
QRect firstWindowGeometry(const QRect &display);
