#include "core/widgets/button.h"

#include "core/theme/apply_theme.h"
#include "support/shown.h"

#include <QFocusFrame>
#include <QSignalSpy>
#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

TEST(Button, takesNoSecondClickWhileItsActionRuns) {
    QPushButton card;
    Button button("Save", {}, &card);
    const QSignalSpy clicks(&button, &Button::clicked), cardClicks(&card, &QPushButton::clicked);
    const Answer<void> saved;
    const Task<> work = button.busyWhile(saved.task());
    QTest::mouseClick(&button, Qt::LeftButton);
    QTest::keyClick(&button, Qt::Key_Return);
    QTest::keyClick(&button, Qt::Key_Space);
    EXPECT_EQ(clicks.count(), 0);
    EXPECT_EQ(cardClicks.count(), 0) << "it would open what the button lies on";
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QApplication::sendEvent(&button, &escape);
    EXPECT_FALSE(escape.isAccepted()) << "that is for its dialog";

    saved.give();
    EXPECT_TRUE(work.ready());
    QTest::mouseClick(&button, Qt::LeftButton);
    QTest::keyClick(&button, Qt::Key_Return);
    QTest::keyClick(&button, Qt::Key_Space);
    EXPECT_EQ(clicks.count(), 3);
}

TEST(Button, hasRoomForItsTextInEachLook) {
    Button button("Booking Inquiry", {.kind = ButtonKind::text, .weight = 400});
    const int before = button.sizeHint().width();
    button.setLook({.kind = ButtonKind::text, .weight = 800});
    EXPECT_GT(button.sizeHint().width(), before);
}

TEST(Button, tellsTheWholeTextWhereItIsCut) {
    Button button("Messages && notes of The Assembly Rooms");
    const auto toolTipAt = [&button](int width) {
        button.resize(width, 40);
        return toolTipOf(button);
    };
    button.show();
    EXPECT_EQ(toolTipAt(button.sizeHint().width()), "");
    EXPECT_EQ(toolTipAt(120), "Messages & notes of The Assembly Rooms");
    QToolTip::hideText();
}

TEST(Button, isRingedWhenTheKeyboardReachesIt) {
    applyTheme(AppTheme::light());
    QWidget window;
    auto *layout = new QVBoxLayout(&window);
    auto *first = new Button("First");
    auto *second = new Button("Second");
    layout->addWidget(first);
    layout->addWidget(second);
    showActive(window);

    QTest::mouseClick(first, Qt::LeftButton);
    EXPECT_FALSE(window.findChild<QFocusFrame *>());
    QTest::keyClick(first, Qt::Key_Tab);
    ASSERT_TRUE(second->hasFocus());
    const auto *ring = window.findChild<QFocusFrame *>();
    ASSERT_TRUE(ring && ring->isVisible());
    EXPECT_TRUE(ring->geometry().contains(second->geometry()));
}

} // namespace
