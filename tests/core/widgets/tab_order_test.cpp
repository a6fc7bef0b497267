#include "core/widgets/tab_order.h"

#include "support/shown.h"

#include <QBoxLayout>
#include <QPushButton>
#include <gtest/gtest.h>

namespace {

TEST(PassFocus, TheSameControlOfTheNeighbourGetsItAlsoWhereOthersAreGrey) {
    QWidget column;
    auto *rows = new QVBoxLayout(&column);
    const auto addRow = [rows](bool hasAddress) {
        auto *row = new QWidget;
        auto *buttons = new QHBoxLayout(row);
        for (const char *name : {"Email", "Edit", "Remove"}) buttons->addWidget(new QPushButton(name));
        buttons->itemAt(0)->widget()->setEnabled(hasAddress);
        rows->addWidget(row);
        return row;
    };
    QWidget *gone = addRow(false), *neighbour = addRow(true);
    showActive(column);
    findShown<QPushButton>(*gone, "Remove")->setFocus();
    passFocus(&column, gone, neighbour);
    EXPECT_TRUE(findShown<QPushButton>(*neighbour, "Remove")->hasFocus()) << "Enter, Enter would edit the next one";
}

} // namespace
