#include "core/widgets/tell_row.h"

#include <QAccessible>
#include <QListWidget>

void tellRow(QAbstractItemView *list, int row) {
    if (row < 0) return;
    QAccessibleEvent reached(list, QAccessible::Focus);
    reached.setChild(row);
    QAccessible::updateAccessibility(&reached);
}

void tellCurrentRow(QListWidget *list) {
    QObject::connect(list, &QListWidget::currentRowChanged, list, [list](int row) { tellRow(list, row); });
}
