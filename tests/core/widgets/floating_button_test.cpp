#include "core/widgets/floating_button.h"

#include "support/shown.h"

#include <QLineEdit>
#include <QtTest>
#include <gtest/gtest.h>

namespace {

TEST(FloatingButton, IsTheLastStopOfItsPageWhateverCameLater) {
    AppWindow window;
    auto *page = new QWidget(&window);
    auto *notes = new FloatingButton(AppIcon::notes, "Notes", page);
    notes->setVisible(true);
    auto *sidebar = new QLineEdit(&window);
    auto *first = new QLineEdit(page), *second = new QLineEdit(page);
    (new QWidget(page))->setFocusProxy(first); // as the inside of a field or of a scrolling area
    showActive(window);
    sidebar->setFocus();
    for (QWidget *next : {static_cast<QWidget *>(first), static_cast<QWidget *>(second), static_cast<QWidget *>(notes),
                          static_cast<QWidget *>(sidebar)}) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        EXPECT_TRUE(next->hasFocus());
    }
}

} // namespace
