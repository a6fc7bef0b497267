#include "app/window_geometry.h"

QRect firstWindowGeometry(const QRect &display) {
    QRect window(QPoint(), (display.size() * 0.85).expandedTo(smallestWindow).boundedTo(display.size()));
    window.moveCenter(display.center());
    return window;
}
