#include "core/widgets/keyed_flow.h"

#include "core/widgets/tab_order.h"
#include "core/widgets/wrap_layout.h"

KeyedFlow::KeyedFlow(std::function<QWidget *(const QString &key)> make, QWidget *parent)
    : QWidget(parent), make(std::move(make)) {
    new WrapLayout(this);
    hide();
}

void KeyedFlow::setKeys(const QStringList &keys) {
    if (keys == shown) return;
    const QSet<QString> wanted(keys.begin(), keys.end());
    for (const QString &key : widgets.keys()) {
        if (wanted.contains(key)) continue;
        QWidget *gone = widgets.take(key);
        passFocus(gone, widgets.value(keys.value(std::min(shown.indexOf(key), keys.size() - 1))));
        layout()->removeWidget(gone);
        gone->hide();
        gone->deleteLater(); // it may have been pressed just now
    }
    shown = keys;
    for (const QString &key : keys) {
        QWidget *&widget = widgets[key];
        if (widget)
            layout()->removeWidget(widget); // to its place behind those before it
        else
            widget = make(key);
        layout()->addWidget(widget);
    }
    setVisible(!keys.isEmpty());
    continueTabOrder(tabStopBefore(this), this);
}
