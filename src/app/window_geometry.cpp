#include "app/window_geometry.h"

#include <QMargins>

QRect roomForWindow(const QRect &available) {
    constexpr QMargins frame(8, 40, 8, 8); // a generous one
    return available.marginsRemoved(frame);
}

QRect firstWindowGeometry(const QRect &display, const QRect &room) {
    QRect window(QPoint(), (display.size() * 0.85).expandedTo(smallestWindow).boundedTo(room.size()));
    window.moveCenter(display.center());
    window.moveTop(std::clamp(window.top(), room.top(), room.bottom() + 1 - window.height()));
    return window;
}
