#include "core/widgets/painted_rows.h"

#include "support/shown.h"

#include <QListView>
#include <QScrollBar>
#include <QStringListModel>
#include <QtTest>
#include <gtest/gtest.h>

namespace {

class Names : public PaintedRows<QListView> {
public:
    Names() : PaintedRows(nullptr) {
        setModel(&names);
        setUniformItemSizes(true);
        resize(200, 100);
    }
    int marked() const { return hovered().index.row(); }
    void press(const RowPlace &place) override { pressed << place.index.row(); }
    QString toolTipAt(const RowPlace &) const override { return {}; }
    QModelIndex firstReached() const override { return names.index(3); }
    QPoint middleOf(int row) const { return visualRect(names.index(row)).center(); }

    QStringListModel names{QString("Ann Ben Cem Dan Eve Fay Gus Hal Ian Jim Kim Leo").split(' ')};
    QList<int> pressed;
};

TEST(PaintedRows, MarkWhatLiesBelowThePointerAlsoWhileTheyScroll) {
    Names rows;
    showActive(rows);
    QTest::mouseMove(rows.viewport(), rows.middleOf(1));
    EXPECT_EQ(rows.marked(), 1);
    rows.verticalScrollBar()->setValue(2 * rows.sizeHintForRow(0));
    EXPECT_EQ(rows.marked(), 3);
}

TEST(PaintedRows, AreOpenedByAClickThatEndsWhereItBeganAndByEnter) {
    Names rows;
    showActive(rows);
    QTest::mouseClick(rows.viewport(), Qt::LeftButton, {}, rows.middleOf(1));
    QTest::mousePress(rows.viewport(), Qt::LeftButton, {}, rows.middleOf(0));
    QTest::mouseRelease(rows.viewport(), Qt::LeftButton, {}, rows.middleOf(2));
    rows.clearFocus();
    rows.setFocus(Qt::TabFocusReason);
    QTest::keyClick(&rows, Qt::Key_Down);
    QTest::keyClick(&rows, Qt::Key_Return);
    EXPECT_EQ(rows.pressed, QList({1, 4}));
}

} // namespace
