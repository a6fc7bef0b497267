#include "core/widgets/tab_order.h"

#include <QApplication>

bool takesTab(const QWidget *widget) {
    return widget->isVisible() && widget->isEnabled() && !widget->focusProxy() && widget->focusPolicy() & Qt::TabFocus;
}

bool moveFocusWithin(QWidget *area, bool next) {
    QWidget *const focused = QApplication::focusWidget();
    QWidget *const from = focused && area->isAncestorOf(focused) ? focused : area;
    for (QWidget *each = from;;) {
        each = next ? each->nextInFocusChain() : each->previousInFocusChain();
        if (each == from) return true;
        if (!area->isAncestorOf(each) || !takesTab(each)) continue;
        each->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
        return true;
    }
}
