#pragma once

class QLayout;
class QWidget;

// Keeps a page together in the middle of a wide window, where lines and cards would run from edge to edge.
QLayout *inPageWidth(QWidget *page, int widest = 1440);
