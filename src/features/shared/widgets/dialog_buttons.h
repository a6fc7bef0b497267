#pragma once

#include <QList>

class QLayout;
class QWidget;

// The answers at the end of a dialog: on the right, and equally high.
QLayout *dialogButtons(const QList<QWidget *> &buttons);
