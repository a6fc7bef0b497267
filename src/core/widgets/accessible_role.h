#pragma once
// What a screen reader is told of a widget for which Qt knows no better word than "filler", which readers skip. It is
// called by its accessible name, else by the first label in it.
#include <QAccessible>

void setAccessibleRole(QWidget *widget, QAccessible::Role role);
