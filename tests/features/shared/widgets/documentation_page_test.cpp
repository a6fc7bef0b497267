// The script that fits documentation pages into the in-app browser, in the real browser engine.
#include "core/platform/web_view_loader.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/web_view_dialog.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

const char *documentation = R"(<!doctype html><title>documentation</title>
<style>.velquarin-docs-container { display: flex; gap: 30px; font-family: Inter; } .velquarin-docs-sidebar { width: 240px; }
  .velquarin-docs-content { flex: 1; } section { height: 700px; }</style>
<header class="site-header"><ul><li><a href="/pricing">Pricing</a></li></ul></header>
<div class="velquarin-docs-container">
  <aside class="velquarin-docs-sidebar"><nav><ul>
    <li id="first"><a href="#getting-started">Getting started</a><ul><li><a href="#account-registration">Account</a></li><li><a href="#offline-mode">Offline</a></li></ul></li>
    <li id="second"><a href="#the-promote-tab">Promote</a><ul><li><a href="#press-release">Press release</a></li></ul></li>
  </ul></nav></aside>
  <main class="velquarin-docs-content">
    <section id="getting-started"><h2>Getting started</h2><p>Plan a tour day by day.</p><h3>Your account</h3><p>Sign up once.</p></section>
    <section id="the-promote-tab"><h2>Promote</h2><h3>Press releases</h3><p>Written in a minute.</p></section>
  </main>
</div>)";

class DocumentationPageTest : public testing::Test {
protected:
    Scope scope;
    QWidget window;

    void open() {
        QCoreApplication::addLibraryPath(QCoreApplication::applicationDirPath() + "/..");
        window.resize(1200, 800);
        window.show();
        const QByteArray page = "data:text/html;charset=utf-8," + QByteArray(documentation).toPercentEncoding();
        (void)showWebViewDialog(&window, scope, QUrl::fromEncoded(page));
        runPending();
    }

    // Waits until an expression is true in the page, which then says so in its address.
    bool becomes(const QString &expression) {
        const auto widgets = window.findChildren<QWidget *>();
        const auto isView = [](QWidget *each) { return dynamic_cast<WebView *>(each); };
        const auto isEngine = [](QWidget *each) { return each->property("url").isValid(); };
        auto *view = dynamic_cast<WebView *>(*std::ranges::find_if(widgets, isView));
        QWidget *engine = *std::ranges::find_if(widgets, isEngine);
        if (!runUntil([&] { return engine->property("title") == "documentation"; })) return false;
        const QString mark = "answer" + QString::number(++questions);
        view->runScript(QString("(function ask() { if (%1) location.hash = '%2'; else setTimeout(ask, 10); })()")
                            .arg(expression, mark));
        return runUntil([&] { return engine->property("url").toUrl().fragment() == mark; });
    }
    int questions = 0;
};

TEST_F(DocumentationPageTest, HidesTheSiteAroundItAndFollowsTheReader) {
    open();
    EXPECT_TRUE(becomes("getComputedStyle(document.querySelector('header')).display === 'none'"));
    EXPECT_TRUE(becomes("document.querySelector('nav a.active + ul a.active')?.textContent === 'Account'"));
    screenshot("documentation", window, {{1200, 800}, {400, 800}});

    EXPECT_TRUE(becomes("document.querySelector('#second a').click() || true"));
    EXPECT_TRUE(becomes("document.querySelector('nav a.active + ul a.active')?.textContent === 'Press release'"));
    EXPECT_TRUE(becomes("document.querySelectorAll('nav .open').length === 1"));

    findShown<QPushButton>(window, "Hide Sidebar")->click();
    EXPECT_TRUE(becomes("document.querySelector('aside').offsetWidth === 0"));

    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
    EXPECT_TRUE(runUntil([this] { return !window.findChild<CustomAppDialog *>(); }));
}

} // namespace
