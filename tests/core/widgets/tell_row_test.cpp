#include "core/widgets/tell_row.h"

#include <QAccessible>
#include <QListWidget>
#include <QTabBar>
#include <QTableWidget>
#include <gtest/gtest.h>

namespace {

TEST(PartReached, IsTheRowCellOrTabThatAScreenReaderTells) {
    QListWidget list;
    EXPECT_EQ(partReached(&list), nullptr);
    list.addItems({"Berlin", "Leipzig"});
    list.setCurrentRow(1);
    QTabBar tabs;
    for (const char *title : {"Plan", "Promote"}) tabs.addTab(title);
    tabs.setCurrentIndex(1);
    QTableWidget table(2, 2);
    table.setItem(1, 1, new QTableWidgetItem("Blue Room"));
    table.setCurrentCell(1, 1);
    EXPECT_EQ(partReached(&list)->text(QAccessible::Name), "Leipzig");
    EXPECT_EQ(partReached(&tabs)->text(QAccessible::Name), "Promote");
    EXPECT_EQ(partReached(&table)->text(QAccessible::Name), "Blue Room");
}

} // namespace
