#pragma once

class QWidget;

bool takesTab(const QWidget *widget); // whether the Tab key stops there

// The Tab key inside an area that it doesn't leave; for focusNextPrevChild().
bool moveFocusWithin(QWidget *area, bool next);
