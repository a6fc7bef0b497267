#include "features/shared/widgets/toasts.h"

#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "support/run_loop.h"
#include "support/shown.h"

#include <QLabel>
#include <QTimer>
#include <QtTest>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

class ToastsTest : public testing::Test {
protected:
    ToastsTest() {
        window.resize(800, 600);
        window.show();
    }
    QStringList shown() {
        QStringList texts;
        for (const auto *label : window.findChildren<QLabel *>())
            if (label->isVisible()) texts << label->text();
        return texts;
    }
    // As if the time of the oldest message were over; answers how long it would have been.
    std::chrono::milliseconds pass() {
        auto *timer = window.findChild<QTimer *>();
        const auto duration = timer->intervalAsDuration();
        timer->start(0);
        runPending();
        return duration;
    }
    AppWindow window;
};

TEST_F(ToastsTest, eachMessageHasItsOwnTime) {
    showOverlayToast(&window, "Link copied to clipboard!");
    ToastHelper::showErrorToast(&window, "No connection");
    showSnackBar({.text = "Session timed out", .duration = 5s, .context = &window});
    EXPECT_EQ(shown().size(), 3);
    EXPECT_EQ(pass(), 2s);
    EXPECT_EQ(shown(), (QStringList{"No connection", "Session timed out"}));
    EXPECT_EQ(pass(), 4s);
    EXPECT_EQ(pass(), 5s);
    EXPECT_EQ(shown(), QStringList());
}

TEST_F(ToastsTest, newerMessagesLieBelowEarlierOnesAndNoneIsHidden) {
    for (const char *text : {"First", "Second"}) showSnackBar({.text = text, .context = &window});
    const auto top = [&](const char *text) {
        for (auto *label : window.findChildren<QLabel *>())
            if (label->text() == text) return label->mapTo(&window, QPoint()).y();
        return -1;
    };
    EXPECT_GT(top("Second"), top("First") + 30);
    window.resize(800, 300);
    EXPECT_LT(top("Second"), 300);
}

TEST_F(ToastsTest, actionRunsOnceAndEndsTheMessage) {
    int undone = 0;
    showSnackBar({.text = "Tour deleted", .action = "Undo", .onAction = [&] { ++undone; }, .context = &window});
    auto *undo = window.findChild<Button *>();
    undo->click();
    EXPECT_EQ(undone, 1);
    EXPECT_EQ(shown(), QStringList());
}

TEST_F(ToastsTest, aClickBesideAMessageReachesThePageAndOneOnItClosesWhatOffersNothing) {
    QPushButton page(&window);
    page.resize(window.size());
    page.lower();
    page.show();
    int pressed = 0;
    QObject::connect(&page, &QPushButton::clicked, [&] { ++pressed; });
    for (const char *action : {"Undo", ""}) {
        showSnackBar({.text = "Tour deleted", .action = action, .context = &window});
        const QRect box = findShown<QLabel>(window, "Tour deleted")->parentWidget()->geometry();
        pressed = 0;
        for (const QPoint place : {box.topLeft() - QPoint(2, 2), box.bottomRight() + QPoint(2, 2)})
            QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, place);
        EXPECT_EQ(pressed, 2);
        QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, box.topLeft() + QPoint(20, 20));
        EXPECT_EQ(shown().isEmpty(), action == QString());
        EXPECT_EQ(pressed, 2) << "the second click isn't meant for what lies there now";
        hideSnackBars(&window);
    }
}

TEST_F(ToastsTest, messageWithoutAScreenGoesToTheWindowInUse) {
    showSnackBar({.text = "Venue saved"});
    EXPECT_EQ(shown(), QStringList{"Venue saved"});
    hideSnackBars();
    EXPECT_EQ(shown(), QStringList());
}

TEST_F(ToastsTest, aMessageThatIsRepeatedIsShownOnce) {
    for (int i = 0; i < 3; ++i) showSnackBar({.text = "Press and hold", .context = &window});
    EXPECT_EQ(shown(), QStringList{"Press and hold"});
    for (int i = 0; i < 2; ++i) showSnackBar({.text = "Tour deleted", .action = "Undo", .context = &window});
    EXPECT_EQ(shown().size(), 3) << "each undoes something else";
}

TEST_F(ToastsTest, theKeyAfterItsActionPressesNothingElse) {
    auto *page = new QHBoxLayout(&window);
    int pressed = 0, undone = 0;
    QList<QPushButton *> buttons;
    for (const char *name : {"Options", "Move this day"}) {
        page->addWidget(buttons.emplace_back(new QPushButton(name)));
        QObject::connect(buttons.last(), &QPushButton::clicked, &window, [&] { ++pressed; });
    }
    showActive(window);
    for (const bool byKey : {true, false}) {
        buttons[0]->setFocus();
        showSnackBar({.text = "Day off", .action = "Undo", .onAction = [&] { ++undone; }, .context = &window});
        if (byKey) {
            for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Return, Qt::Key_Space, Qt::Key_Return})
                QTest::keyClick(QApplication::focusWidget(), key);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
            EXPECT_TRUE(buttons[1]->hasFocus()) << "the Tab key goes on from there";
        } else {
            QTest::mouseClick(window.findChildren<Button *>().last(), Qt::LeftButton);
            EXPECT_TRUE(buttons[0]->hasFocus());
        }
        runPending();
    }
    EXPECT_EQ(undone, 2);
    EXPECT_EQ(pressed, 0);
}

TEST_F(ToastsTest, theKeyboardReachesWhatItOffersFromADialog) {
    showActive(window);
    int undone = 0;
    (void)CustomAppDialog::show<bool>(&window, {.title = "Notes"},
                                      [](auto) { return new TextField({.label = "Note"}); });
    showSnackBar({.text = "Note deleted", .action = "Undo", .onAction = [&] { ++undone; }, .context = &window});
    QWidget *field = QApplication::focusWidget();
    ASSERT_TRUE(field);
    const auto isUndoFocused = [] { return QApplication::focusWidget()->property("text") == "Undo"; };
    for (int presses = 0; presses < 5 && !isUndoFocused(); ++presses)
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    ASSERT_TRUE(isUndoFocused());
    for (int presses = 0; presses < 5 && QApplication::focusWidget() != field; ++presses)
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), field) << "and leaves it again";
    while (!isUndoFocused()) QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_EQ(undone, 1);
    runPending();
    EXPECT_TRUE(CustomAppDialog::around(QApplication::focusWidget())) << "the dialog has the keyboard again";
}

} // namespace
