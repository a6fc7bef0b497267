#include "core/widgets/shown_window.h"

#include <QApplication>

QWidget *shownWindow(const QWidget *context) {
    if (context) return context->window();
    if (QWidget *active = QApplication::activeWindow()) return active;
    for (QWidget *window : QApplication::topLevelWidgets())
        if (window->isVisible() && window->windowType() == Qt::Window) return window;
    return nullptr;
}

void bringToFront(QWidget *window) {
    window->setWindowState(window->windowState() & ~Qt::WindowMinimized);
    window->raise();
    window->activateWindow();
}

void markAsLayer(QWidget *widget) { widget->setProperty("layer", true); }

QWidget *topLayer(const QWidget *window) {
    const QObjectList &children = window->children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (auto *layer = qobject_cast<QWidget *>(*child);
            layer && layer->isVisible() && layer->property("layer").toBool())
            return layer;
    return nullptr;
}

void markAsMessage(QWidget *widget) { widget->setProperty("message", true); }

bool isInMessage(const QWidget *control) {
    while (control && !control->property("message").toBool()) control = control->parentWidget();
    return control;
}

QWidget *layerOf(const QWidget *control) {
    auto *layer = const_cast<QWidget *>(control);
    while (layer->parentWidget() && !layer->isWindow() && !layer->property("layer").toBool())
        layer = layer->parentWidget();
    return layer;
}
