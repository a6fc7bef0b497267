#pragma once
#include "core/theme/measures.h"

#include <QBoxLayout>

// The answers at the end of a dialog, on the right.
inline QLayout *dialogButtons(const QList<QWidget *> &buttons) {
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addStretch();
    for (QWidget *button : buttons) row->addWidget(button);
    return row;
}
