#include "core/widgets/shown_window.h"

#include <QApplication>

QWidget *shownWindow(const QWidget *context) {
    if (context) return context->window();
    if (QWidget *active = QApplication::activeWindow()) return active;
    for (QWidget *window : QApplication::topLevelWidgets())
        if (window->isVisible() && window->windowType() == Qt::Window) return window;
    return nullptr;
}
