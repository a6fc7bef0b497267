#include "core/widgets/tell_row.h"

#include <QAccessible>
#include <QApplication>
#include <QListWidget>
#include <QTabBar>
#include <QTimer>

namespace {

void tellFocus(QAccessibleInterface *part) {
    if (!part) return;
    QAccessibleEvent reached(part, QAccessible::Focus);
    QAccessible::updateAccessibility(&reached);
}

} // namespace

QAccessibleInterface *partReached(QWidget *whole) {
    QAccessibleInterface *told = QAccessible::queryAccessibleInterface(whole);
    if (const auto *tabs = qobject_cast<QTabBar *>(whole)) return told->child(tabs->currentIndex());
    const auto *view = qobject_cast<QAbstractItemView *>(whole);
    if (!view || !view->currentIndex().isValid() || !told->tableInterface()) return nullptr;
    return told->tableInterface()->cellAt(view->currentIndex().row(), view->currentIndex().column());
}

void tellPartsInFocus(QObject *owner) {
    QObject::connect(qApp, &QApplication::focusChanged, owner, [](QWidget *, QWidget *now) {
        if (qobject_cast<QTabBar *>(now) || qobject_cast<QAbstractItemView *>(now)) // after Qt has told the whole
            QTimer::singleShot(0, now, [now] { tellFocus(partReached(now)); });
    });
}

void tellCurrentRow(QListWidget *list) {
    QObject::connect(list, &QListWidget::currentRowChanged, list, [list](int row) {
        if (row >= 0) tellFocus(partReached(list));
    });
}

void tellTicked(QListWidget *list, int row) {
    QAccessible::State changed;
    changed.checked = true;
    QAccessibleStateChangeEvent ticked(QAccessible::queryAccessibleInterface(list)->tableInterface()->cellAt(row, 0),
                                       changed);
    QAccessible::updateAccessibility(&ticked);
}

void tellReached(QWidget *widget) { tellFocus(QAccessible::queryAccessibleInterface(widget)); }
