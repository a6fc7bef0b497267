#pragma once

class QAccessibleInterface;
class QListWidget;
class QObject;
class QWidget;

// Of a list, a table or a row of tabs that gets the focus, a screen reader says which part of it is reached. As long as
// the owner lives.
void tellPartsInFocus(QObject *owner);

QAccessibleInterface *partReached(QWidget *whole); // the row, cell or tab, or none

// The same for a list whose field keeps the focus and steers it.
void tellCurrentRow(QListWidget *list);

void tellTicked(QListWidget *list, int row); // or that it isn't any more

void tellReached(QWidget *widget); // as if it had got the focus just now
