#pragma once
// A column whose parts stay where they are while one below them changes its height: until the page is laid out anew, the
// last one takes what is too much. It wants no more room than its parts do.
//     auto *column = new SteadyColumn(this);
//     column->addWidget(bar);
//     column->addWidget(rows, SteadyColumn::last);
#include <QBoxLayout>

class SteadyColumn : public QVBoxLayout {
public:
    static constexpr int last = 1;
    using QVBoxLayout::QVBoxLayout;
    Qt::Orientations expandingDirections() const override { return Qt::Horizontal; }
};
