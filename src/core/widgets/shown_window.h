#pragma once

class QWidget;

// Where something is shown that belongs to no screen, or to this one: its window, else the one the user works in.
QWidget *shownWindow(const QWidget *context = nullptr);

void bringToFront(QWidget *window); // also a minimised one

// A dialog, or else the window, in which a control lies. What opens above the control belongs there.
QWidget *layerOf(const QWidget *control);
void markAsLayer(QWidget *widget);
QWidget *topLayer(const QWidget *window); // the dialog that has the keyboard to itself, or none

// A message lies over all else in its window. The Tab key reaches what it offers from a dialog, too.
void markAsMessage(QWidget *widget);
bool isInMessage(const QWidget *control);
