#pragma once
#include <QRect>

inline constexpr QSize smallestWindow(400, 600);

// For its content, where panels leave room. Nobody tells how large the frame is before there is one.
QRect roomForWindow(const QRect &available);

// Where the window opens: in the middle of the display, over 85 % of its width and height, with all of its frame.
QRect firstWindowGeometry(const QRect &display, const QRect &room);
