#include "core/widgets/wrap_layout.h"

#include <QWidget>
#include <gtest/gtest.h>

namespace {

QWidget *box(int width, int height) {
    auto *widget = new QWidget;
    widget->setFixedSize(width, height);
    return widget;
}

TEST(WrapLayout, goesOnInTheNextRowWhenOneIsFull) {
    QWidget row;
    auto *layout = new WrapLayout(&row, {10, 5}, Qt::AlignRight);
    QList<QWidget *> boxes{box(100, 20), box(100, 30), box(100, 20)};
    for (QWidget *each : boxes) layout->addWidget(each);

    EXPECT_EQ(layout->sizeHint(), QSize(320, 30));
    EXPECT_EQ(layout->heightForWidth(320), 30);
    EXPECT_EQ(layout->heightForWidth(319), 30 + 5 + 20);
    layout->setGeometry({0, 0, 250, 100});
    EXPECT_EQ(boxes[0]->pos(), QPoint(40, 5)); // in the middle of its row
    EXPECT_EQ(boxes[1]->pos(), QPoint(150, 0));
    EXPECT_EQ(boxes[2]->pos(), QPoint(150, 35));

    boxes[0]->hide();
    EXPECT_EQ(layout->heightForWidth(210), 30) << "hidden ones take no room";
}

} // namespace
