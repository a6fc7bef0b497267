#include "core/widgets/flow_layout.h"

FlowLayout::~FlowLayout() { qDeleteAll(items); }

void FlowLayout::addItem(QLayoutItem *item) {
    items.append(item);
    invalidate();
}

QLayoutItem *FlowLayout::takeAt(int index) {
    if (index < 0 || index >= items.size()) return nullptr;
    invalidate();
    return items.takeAt(index);
}

QList<QLayoutItem *> FlowLayout::shownItems() const {
    QList<QLayoutItem *> shown = items;
    shown.removeIf([](QLayoutItem *item) { return item->isEmpty(); });
    return shown;
}

QSize FlowLayout::minimumSize() const {
    QSize size(0, 0);
    for (const QLayoutItem *item : shownItems()) size = size.expandedTo(item->minimumSize());
    return size.grownBy(contentsMargins());
}

void FlowLayout::setGeometry(const QRect &box) {
    QLayout::setGeometry(box);
    place(box, true);
}
