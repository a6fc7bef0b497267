#include "features/shared/widgets/toasts.h"

#include "core/widgets/button.h"
#include "support/run_loop.h"

#include <QLabel>
#include <QTimer>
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
    QWidget window;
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

TEST_F(ToastsTest, messageWithoutAScreenGoesToTheWindowInUse) {
    showSnackBar({.text = "Venue saved"});
    EXPECT_EQ(shown(), QStringList{"Venue saved"});
    hideSnackBars();
    EXPECT_EQ(shown(), QStringList());
}

} // namespace
