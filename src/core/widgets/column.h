#pragma once
#include <QBoxLayout>

// They fill the widget up to its edges.
inline QVBoxLayout *columnIn(QWidget *widget, int spacing = 0) {
    auto *column = new QVBoxLayout(widget);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(spacing);
    return column;
}
inline QHBoxLayout *rowIn(QWidget *widget, int spacing = 0) {
    auto *row = new QHBoxLayout(widget);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(spacing);
    return row;
}
