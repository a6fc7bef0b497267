#pragma once
// Lays out all that waits for it before it is painted, as the application's window does.
#include "core/widgets/settled_layouts.h"

#include <QEvent>
#include <QWidget>

class SettledWindow : public QWidget {
protected:
    bool event(QEvent *event) override {
        if (event->type() == QEvent::UpdateRequest) settleLayouts();
        return QWidget::event(event);
    }
};
