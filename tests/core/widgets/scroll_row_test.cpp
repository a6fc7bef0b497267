#include "core/widgets/scroll_row.h"

#include "support/run_loop.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

TEST(ScrollRow, IsOneStopOfTheTabKeyAndShowsWhatHasTheFocus) {
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    auto *field = new QLineEdit;
    auto *row = new ScrollRow;
    QList<QPushButton *> buttons;
    for (int i = 0; i < 8; ++i) {
        buttons.append(new QPushButton(QString("Button %1").arg(i)));
        row->add(buttons.last());
    }
    buttons.first()->setEnabled(false);
    column->addWidget(field);
    column->addWidget(row);
    page.resize(300, 100);
    page.show();
    page.activateWindow();
    field->setFocus();
    runPending();

    QTest::mouseClick(buttons[1], Qt::LeftButton);
    EXPECT_TRUE(field->hasFocus());
    QTest::keyClick(field, Qt::Key_Tab);
    EXPECT_TRUE(buttons[1]->hasFocus());
    for (int i = 1; i < 7; ++i) QTest::keyClick(buttons[i], Qt::Key_Right);
    EXPECT_TRUE(buttons[7]->hasFocus());
    EXPECT_TRUE(row->rect().contains(QRect(buttons[7]->mapTo(row, QPoint()), buttons[7]->size())));
    QTest::keyClick(buttons[7], Qt::Key_Tab);
    EXPECT_TRUE(field->hasFocus());
}

} // namespace
