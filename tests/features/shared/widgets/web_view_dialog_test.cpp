#include "features/shared/widgets/web_view_dialog.h"

#include "core/platform/installation.h"
#include "core/widgets/button.h"
#include "support/fake_web_view.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

class WebViewDialogTest : public testing::Test {
protected:
    Scope scope;
    std::shared_ptr<FakeWebViewModule> pages = std::make_shared<FakeWebViewModule>();
    QWidget window;

    WebViewDialogTest() {
        scope.provide(webViewModuleProvider, pages);
        scope.provide(installationProvider, Installation{.siteDomain = "velquarin.example"});
        window.resize(1400, 900);
        window.show();
    }
    FakeWebView &open(const char *address) {
        (void)showWebViewDialog(&window, scope, QUrl(address));
        runPending();
        return *pages->views.last();
    }
    Button *button(const QString &name) { return findShown<Button>(window, name); }
};

TEST_F(WebViewDialogTest, OwnPagesAreOpenedWithTheTrackingQuery) {
    FakeWebView &page = open("https://velquarin.example/documentation/");
    EXPECT_EQ(page.loaded, QList<QUrl>{QUrl("https://velquarin.example/documentation/?source=app")});
    EXPECT_EQ(page.events.navigating(QUrl("https://velquarin.example/a")),
              QUrl("https://velquarin.example/a?source=app"));
    EXPECT_EQ(page.events.navigating(QUrl("https://venue.example/a")), QUrl("https://venue.example/a"));
}

TEST_F(WebViewDialogTest, APageThatIsLostWhileItLoadsCanBeTriedAgainByKeyboard) {
    showActive(window);
    open("https://velquarin.example/").events.processTerminated(true, 139);
    EXPECT_EQ(QApplication::focusWidget(), button("Retry"));
}

TEST_F(WebViewDialogTest, TheNavigationStaysHiddenOnTheNextPage) {
    FakeWebView &page = open("https://velquarin.example/documentation/");
    page.events.loadFinished(page.loaded.last());
    EXPECT_TRUE(page.scripts.last().endsWith(")(52, 56, false)"));
    QTest::mouseClick(button("Hide Sidebar"), Qt::LeftButton);
    EXPECT_EQ(page.scripts.last(), "window.__toggleSidebar?.(true)");
    page.events.loadFinished(page.loaded.last());
    EXPECT_TRUE(page.scripts.last().endsWith(")(52, 56, true)"));
    ASSERT_TRUE(button("Show Sidebar"));
    EXPECT_EQ(button("Show Sidebar")->text(), "Show Sidebar");
    window.resize(450, 900);
    runPending();
    EXPECT_EQ(button("Show Sidebar")->text(), "");
    EXPECT_EQ(button("Show Sidebar")->size(), QSize(40, 40));
}

TEST_F(WebViewDialogTest, FollowsTheSizeOfItsWindow) {
    FakeWebView &page = open("https://social.example/venue");
    EXPECT_FALSE(button("Hide Sidebar"));
    const auto frame = [&] { return page.width() + 12; }; // with its margins and border
    EXPECT_EQ(frame(), 1000);
    window.resize(800, 900);
    runPending();
    EXPECT_EQ(frame(), 720);
    window.resize(500, 900);
    runPending();
    EXPECT_EQ(frame(), 468);
}

} // namespace
