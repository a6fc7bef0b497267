#pragma once
#include <QBoxLayout>

// Fills the widget up to its edges.
inline QVBoxLayout *columnIn(QWidget *widget, int spacing = 0) {
    auto *column = new QVBoxLayout(widget);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(spacing);
    return column;
}
