#pragma once
// Tells a part of a page whether its window is wide: now, and whenever it has become wide or narrow.
#include "core/theme/measures.h"

#include <functional>

class QWidget;

void followWidth(QWidget *part, std::function<void(bool wide)> react, int widthOfWide = wideWindow);
