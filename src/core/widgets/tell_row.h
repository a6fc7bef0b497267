#pragma once

class QListWidget;

// Screen readers hear of a list's current row although the focus stays in the field that steers it.
void tellCurrentRow(QListWidget *list);
