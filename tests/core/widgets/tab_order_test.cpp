#include "core/widgets/tab_order.h"

#include "support/shown.h"

#include <QAccessible>
#include <QBoxLayout>
#include <QPushButton>
#include <QtTest>
#include <gtest/gtest.h>

namespace {

QWidget *focused() { return QApplication::focusWidget(); }

class PassFocusTest : public testing::Test {
protected:
    PassFocusTest() {
        auto *page = new QVBoxLayout(&window);
        page->addWidget(before);
        page->addWidget(column);
        page->addWidget(after);
        for (QPushButton *each : {before, after})
            QObject::connect(each, &QPushButton::clicked, each, [this] { ++pressed; });
        window.setAccessibleName("Venues");
    }

    QWidget window;
    QPushButton *const before = new QPushButton("Before"), *const after = new QPushButton("After");
    QWidget *const column = new QWidget;
    int pressed = 0;
};

TEST_F(PassFocusTest, TheSameControlOfTheNeighbourGetsItAlsoWhereOthersAreGrey) {
    auto *rows = new QVBoxLayout(column);
    const auto addRow = [rows](bool hasAddress) {
        auto *row = new QWidget;
        auto *buttons = new QHBoxLayout(row);
        for (const char *name : {"Email", "Edit", "Remove"}) buttons->addWidget(new QPushButton(name));
        buttons->itemAt(0)->widget()->setEnabled(hasAddress);
        rows->addWidget(row);
        return row;
    };
    QWidget *gone = addRow(false), *neighbour = addRow(true);
    showActive(window);
    findShown<QPushButton>(*gone, "Remove")->setFocus();
    QTest::keyClick(focused(), Qt::Key_Space);
    passFocus(column, gone, neighbour);
    EXPECT_TRUE(findShown<QPushButton>(*neighbour, "Remove")->hasFocus()) << "Enter, Enter would edit the next one";
}

TEST_F(PassFocusTest, OnlyTheUsersOwnKeyLeadsToAControlThatTheNextOnePresses) {
    auto *clear = new QPushButton("Clear Filters"), *other = new QPushButton("Other");
    auto *row = new QHBoxLayout(column);
    row->addWidget(clear);
    row->addWidget(other);
    continueTabOrder(before, column);
    showActive(window);
    const auto hideAfter = [&](const std::function<void()> &action) {
        column->show();
        clear->setFocus();
        action();
        setShown(column, false);
        return focused();
    };
    EXPECT_EQ(hideAfter([&] { QTest::keyClick(clear, Qt::Key_Space); }), before);
    const QList<std::pair<const char *, std::function<void()>>> others{
        {"a click", [&] { QTest::mouseClick(clear, Qt::LeftButton); }},
        {"by itself, when the last key pressed another control",
         [&] {
             before->setFocus();
             QTest::keyClick(before, Qt::Key_Space);
             pressed = 0;
             clear->setFocus();
         }},
        {"by itself, when the last key led there", [&] {
             before->setFocus();
             QTest::keyClick(before, Qt::Key_Tab);
         }}};
    for (const auto &[how, action] : others) {
        hideAfter(action);
        for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return}) QTest::keyClick(focused(), key);
        EXPECT_EQ(pressed, 0) << how;
        EXPECT_EQ(QAccessible::queryAccessibleInterface(focused())->text(QAccessible::Name), "Venues") << how;
        QTest::keyClick(focused(), Qt::Key_Tab);
        EXPECT_TRUE(after->hasFocus()) << how;
        QTest::keyClick(focused(), Qt::Key_Backtab);
        EXPECT_TRUE(before->hasFocus()) << how << ", and nothing else is left on the way";
    }
}

} // namespace
