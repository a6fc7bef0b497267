#pragma once
// The choices of a dialog. They are built when they come into sight, and scroll when they would fill half of the window.
//     column->addWidget(dialogRows(context, {.count = 3, .make = [](int place) { return makeRow(place); }}));
#include "core/theme/measures.h"

#include <functional>

class QWidget;

struct DialogRows {
    int count = 0;
    std::function<QWidget *(int place)> make;
    int usualHeight = 56, spacing = Space::xs;
};
QWidget *dialogRows(const QWidget *context, DialogRows rows);
