#include "core/widgets/divider.h"

#include <QPainter>

Divider::Divider(Qt::Orientation orientation, ThemeColor color, QWidget *parent) : QWidget(parent), color(color) {
    if (orientation == Qt::Horizontal)
        setFixedHeight(1);
    else
        setFixedWidth(1);
}

void Divider::paintEvent(QPaintEvent *) { QPainter(this).fillRect(rect(), color); }

#include "moc_divider.cpp"
