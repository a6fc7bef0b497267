#pragma once
// Tells a part of a page whether its window is wide: now, and whenever it has become wide or narrow.
#include <functional>

class QWidget;

void followWidth(QWidget *part, std::function<void(bool wide)> react);
