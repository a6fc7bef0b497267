#pragma once

class QWidget;

// Where something is shown that belongs to no screen, or to this one: its window, else the one the user works in.
QWidget *shownWindow(const QWidget *context = nullptr);
