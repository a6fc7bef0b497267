#pragma once
#include <functional>

class QWidget;

// Changes what the view shows; the old picture leaves to one side while the new one comes from the other.
// direction: 1 when the new one comes from the right.
void slideView(QWidget *view, int direction, const std::function<void()> &change);
