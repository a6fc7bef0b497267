#include "core/widgets/tab_order.h"

#include "core/widgets/shown_window.h"

#include <QApplication>

namespace {

bool isTabStop(const QWidget *widget) { return widget->focusPolicy() & Qt::TabFocus && !widget->focusProxy(); }

} // namespace

bool takesTab(const QWidget *widget) {
    return widget->isVisible() && widget->isEnabled() && !widget->focusProxy() && widget->focusPolicy() & Qt::TabFocus;
}

bool moveFocusWithin(QWidget *area, bool next) {
    const auto isInReach = [area](const QWidget *each) { return area->isAncestorOf(each) || isInMessage(each); };
    QWidget *const focused = QApplication::focusWidget();
    QWidget *const from = focused && isInReach(focused) ? focused : area;
    for (QWidget *each = from;;) {
        each = next ? each->nextInFocusChain() : each->previousInFocusChain();
        if (each == from) return true;
        if (!isInReach(each) || !takesTab(each)) continue;
        each->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
        return true;
    }
}

QWidget *continueTabOrder(QWidget *before, const QWidget *row) {
    for (QWidget *control : row->findChildren<QWidget *>()) {
        if (!isTabStop(control)) continue;
        QWidget::setTabOrder(before, control);
        before = control;
    }
    return before;
}

QWidget *lastTabStop(QWidget *row) {
    const auto controls = row->findChildren<QWidget *>();
    const auto last = std::find_if(controls.rbegin(), controls.rend(), &isTabStop);
    return last == controls.rend() ? row : *last;
}

QWidget *tabStopBefore(const QWidget *column) {
    QWidget *before = column->previousInFocusChain();
    while (before != column && !(before->focusPolicy() & Qt::TabFocus)) before = before->previousInFocusChain();
    return before;
}
