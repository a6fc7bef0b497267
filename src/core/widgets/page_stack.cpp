#include "core/widgets/page_stack.h"

#include "core/widgets/accessible_role.h"

#include <QApplication>

void PageStack::setPage(int layer, QWidget *page) {
    QWidget *const before = topmost();
    const bool hadFocus = before && before->isAncestorOf(QApplication::focusWidget());
    QWidget *const old = pages.take(layer);
    if (page) {
        page->setParent(this);
        setAccessibleRole(page, QAccessible::Client);
        pages.insert(layer, page);
    }
    if (QWidget *now = topmost(); now && now != before) {
        now->setGeometry(rect());
        now->show();
        now->lower(); // what floats stays above
        if (hadFocus) (now->focusWidget() ? now->focusWidget() : now)->setFocus();
    }
    if (before && before != topmost()) before->hide();
    if (!old) return;
    old->hide();
    old->deleteLater();
}

void PageStack::focusPage() { topmost()->setFocus(); }

void PageStack::resizeEvent(QResizeEvent *) {
    if (QWidget *page = topmost()) page->setGeometry(rect());
}

#include "moc_page_stack.cpp"
