#pragma once
// What a screen reader is told of a widget for which Qt knows no better word than "filler", which readers skip. It is
// called by its accessible name, else by the first label in it. A page or a scrolling area that can have the focus stays
// a filler (QAccessible::Client) and gets that name.
#include <QAccessible>

void setAccessibleRole(QWidget *widget, QAccessible::Role role);
