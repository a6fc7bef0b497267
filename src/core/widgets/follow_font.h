#pragma once
// Gives a part of a page the fonts and sizes that it doesn't take from the application by itself: now, and whenever the
// user has chosen another text size.
#include <functional>

class QWidget;

void followFont(QWidget *part, std::function<void()> react);
