#include "features/shared/widgets/resilient_web_view.h"

#include "support/fake_clock.h"
#include "support/fake_web_view.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

using namespace std::chrono_literals;

class ResilientWebViewTest : public testing::Test {
protected:
    ResilientWebViewTest() {
        scope.provide(clockProvider, clock);
        scope.provide(webViewModuleProvider, pages);
        screen = std::make_unique<ResilientWebView>(
            scope, ResilientWebViewOptions{.request = address,
                                           .onLoadFinished = [this](WebView &, const QUrl &) { ++finished; }});
        screen->resize(600, 400);
        screen->show();
        runPending();
    }
    const WebViewEvents &page() { return pages->views.last()->events; }
    void retry() {
        QTest::mouseClick(screen->findChild<QPushButton *>(), Qt::LeftButton);
        runPending();
    }

    const QUrl address{"https://velquarin.example/docs"};
    std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    std::shared_ptr<FakeWebViewModule> pages = std::make_shared<FakeWebViewModule>();
    Scope scope;
    std::unique_ptr<ResilientWebView> screen;
    int finished = 0;
};

TEST_F(ResilientWebViewTest, TellsOfAFailureOnlyWhenNoOtherLoadFollows) {
    EXPECT_EQ(pages->views.last()->loaded, QList<QUrl>{address});
    page().loadError(address, -2, "net::ERR_FAILED");
    clock->advance(999ms);
    EXPECT_TRUE(screen->isLoading());
    page().loadStarted();
    page().loadFinished(address);
    clock->advance(10s);
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(screen->isLoading());
    EXPECT_EQ(screen->errorMessage(), "");

    page().loadError(address, -2, "net::ERR_FAILED");
    clock->advance(1s);
    EXPECT_EQ(screen->errorMessage(), "Failed to load page: net::ERR_FAILED (Error -2)");
    EXPECT_EQ(finished, 1);
}

TEST_F(ResilientWebViewTest, NothingLoadsUntilRetry) {
    page().receivedError("net::ERR_NAME_NOT_RESOLVED", "");
    clock->advance(1s);
    runPending();
    EXPECT_EQ(screen->errorMessage(), "Failed to connect. Please check your internet connection.");
    EXPECT_TRUE(pages->views.last().isNull());
    clock->advance(1h);
    EXPECT_EQ(pages->views.size(), 1);
    retry();
    EXPECT_EQ(pages->views.size(), 2);
    EXPECT_EQ(pages->views.last()->loaded, QList<QUrl>{address});
    EXPECT_TRUE(screen->isLoading());
    EXPECT_EQ(screen->errorMessage(), "");
}

TEST_F(ResilientWebViewTest, WhoTypedIntoThePageCanRetryByKeyboard) {
    showActive(*screen);
    pages->views.last()->setFocusPolicy(Qt::StrongFocus);
    pages->views.last()->setFocus();
    page().processTerminated(true, 139);
    runPending();
    EXPECT_EQ(QApplication::focusWidget(), screen->findChild<QPushButton *>());
}

TEST_F(ResilientWebViewTest, AnAbortedLoadReturnsToThePage) {
    page().loadFinished(address);
    for (const auto &[code, message] :
         {std::pair(-3, "net::ERR_ABORTED"), std::pair(-999, ""), std::pair(0, "Load cancelled")}) {
        page().loadStarted();
        page().loadError(address, code, message);
        clock->advance(1min);
        EXPECT_FALSE(screen->isLoading());
        EXPECT_EQ(screen->errorMessage(), "");
    }
    page().loadStarted();
    page().loadStopped();
    EXPECT_FALSE(screen->isLoading());
}

TEST_F(ResilientWebViewTest, ALostProcessIsToldAtOnceAndReplaced) {
    page().loadFinished(address);
    page().processTerminated(true, 139);
    EXPECT_EQ(screen->errorMessage(), "The page content process was terminated by the system. Tap Retry to reload.");
    screenshot("web-view-error", *screen, {{900, 600}, {400, 600}});
    retry();
    page().loadFinished(address);
    EXPECT_EQ(screen->errorMessage(), "");
}

TEST_F(ResilientWebViewTest, ClosingLeavesNothingBehind) {
    page().loadError(address, -2, "net::ERR_FAILED");
    screen.reset();
    clock->advance(1s);
    EXPECT_EQ(clock->waiting(), 0);
}

} // namespace
