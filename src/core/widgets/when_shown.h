#pragma once
// A part that is out of sight need not follow each change: the work is done at once while the part is visible, else once
// when it comes into sight. It must not be what makes the part visible.
//     const auto follow = whenShown(this, [this] { showVenues(); });
//     scope.watch(tourProvider(tourId), this, [follow](const auto &) { follow(); });
#include <functional>

class QWidget;

std::function<void()> whenShown(QWidget *part, std::function<void()> work); // lives as long as the part
