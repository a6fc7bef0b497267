#pragma once

class QAbstractItemView;
class QListWidget;

void tellRow(QAbstractItemView *list, int row); // a screen reader says that it is reached

// Always the current one, although the focus stays in the field that steers the list.
void tellCurrentRow(QListWidget *list);
