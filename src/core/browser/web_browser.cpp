#include "core/browser/web_browser.h"

#include "core/async/on_worker.h"
#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/platform/unused_memory.h"

#include <QFile>
#include <QPointer>

using namespace std::chrono_literals;

namespace {

constexpr int longestPage = 5'000'000;
constexpr auto longestNavigation = 30s;

QString startScript() {
    QFile file(":/browser/page_start.js");
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QString quoted(const QString &text) { return QString::fromUtf8(Json(text).toUtf8()); }

// The status of the page that is shown in the end, after all redirects. It tells where its links begin by then, and has
// e-mail addresses as their reader sees them: some are written backwards, and a style turns them round.
const QString pageRecord = QString(R"((() => {
    const isTurned = (element) => {
        if (element.childElementCount || !element.textContent.includes('@')) return false;
        const {direction, unicodeBidi} = getComputedStyle(element);
        return direction == 'rtl' && unicodeBidi.endsWith('override');
    };
    for (const element of [...document.querySelectorAll('body *')].filter(isTurned))
        element.textContent = [...element.textContent].reverse().join('');
    const base = document.createElement('base');
    base.href = document.baseURI;
    document.head?.prepend(base);
    const html = document.documentElement.outerHTML;
    return {status: performance.getEntriesByType('navigation')[0].responseStatus, type: document.contentType,
            html: html.length > %1 ? '' : html};
})())")
                               .arg(longestPage);

} // namespace

WebBrowser::Hold WebBrowser::hold() {
    if (const auto already = held.lock()) return already;
    const Hold hold(this, [browser = QPointer(this)](const void *) {
        if (browser) (void)browser->closeUnlessHeld();
    });
    held = hold;
    (void)running();
    return hold;
}

// The next page is often wanted soon after the last.
Task<> WebBrowser::closeUnlessHeld() {
    const auto before = ++releases;
    co_await needs.clock->delay(needs.idleTime);
    if (!held.expired() || releases != before) co_return;
    launch.reset();
    runOnPool(&returnUnusedMemory); // that the pages took
    debugPrint("[AgentService] The shared browser is closed.");
}

Task<bool> WebBrowser::isReady() { co_return co_await running() != nullptr; }

Task<WebBrowser::Tools> WebBrowser::running() {
    const bool isLost = launch && launch->ready() && (!launch->result() || launch->result()->isOver());
    if (!launch || isLost) launch = start();
    return *launch;
}

Task<WebBrowser::Tools> WebBrowser::start() {
    const BrowserProgram program = needs.program();
    if (program.path.isEmpty()) {
        debugPrint("[AgentService] There is no browser on this machine; pages are read over plain HTTP.");
        co_return {};
    }
    debugPrint("[AgentService] Starting the shared browser " + program.path);
    try {
        const auto tools = std::make_shared<DevTools>(program);
        co_await tools->call("Browser.setDownloadBehavior", {{"behavior", "deny"}}, {}, 30s);
        debugPrint("[AgentService] The shared browser is running.");
        co_return tools;
    } catch (const BrowserFailure &failure) {
        debugPrint(QString("[AgentService] The browser failed to start; pages are read over plain HTTP: %1")
                       .arg(failure.what()));
    }
    co_return {};
}

Task<VisitedPage> WebBrowser::visit(PageVisit visit) {
    if (!isWebPage(QUrl(visit.address))) throw BrowserFailure("this is no web address");
    const Hold held = hold();
    const Tools tools = co_await running();
    if (!tools) throw BrowserFailure("there is no browser");
    const Json tab = co_await tools->call("Target.createTarget", {{"url", "about:blank"}});
    const JsonObject target{{"targetId", tab[u"targetId"]}};
    const auto page = read(tools, target, visit);
    co_await page.finish();
    if (!tools->isOver()) co_await tools->call("Target.closeTarget", target).finish();
    co_return co_await page;
}

Task<VisitedPage> WebBrowser::read(Tools tools, JsonObject target, PageVisit visit) {
    target.set("flatten", true);
    const Json attached = co_await tools->call("Target.attachToTarget", target);
    const QString session = attached[u"sessionId"].toString();
    const OpenPage page{tools, session, visit.patience};
    co_await tools->call("Page.enable", {}, session);
    co_await tools->call("Page.addScriptToEvaluateOnNewDocument", {{"source", startScript()}}, session);

    const Json shown = co_await tools->call("Page.navigate", {{"url", visit.address}}, session, longestNavigation);
    if (const QString error = shown[u"errorText"].toString(); !error.isEmpty()) throw BrowserFailure(error);
    if (!co_await until(page, "document.readyState != 'loading'", longestNavigation))
        debugPrint("[AgentService] The page takes too long; what it holds by now is read: " + visit.address);
    if (visit.selector.isEmpty()) {
        co_await needs.clock->delay(needs.settleTime);
    } else {
        debugPrint("[AgentService] ⏳ Waiting for selector: \"" + visit.selector + '"');
        const bool found = co_await until(page, "document.querySelector(" + quoted(visit.selector) + ") != null", 10s);
        debugPrint(found ? "[AgentService] ✅ Selector found!"
                         : "[AgentService] ⚠️ Selector timeout: \"" + visit.selector +
                               "\" - proceeding with initial HTML");
    }
    const Json record = co_await evaluate(page, pageRecord);
    co_return {.status = int(record[u"status"].toInteger()),
               .type = record[u"type"].toString(),
               .html = record[u"html"].toString()};
}

Task<Json> WebBrowser::evaluate(OpenPage page, QString script) {
    const JsonObject command{{"expression", script}, {"returnByValue", true}};
    const Json answer = co_await page.tools->call("Runtime.evaluate", command, page.session, page.patience);
    co_return answer[u"result"][u"value"];
}

// A page that is just being replaced by another one refuses to answer; it is asked again.
Task<bool> WebBrowser::until(OpenPage page, QString condition, std::chrono::milliseconds limit) {
    for (const QDeadlineTimer end(limit); !end.hasExpired(); co_await needs.clock->delay(100ms)) {
        const auto answer = evaluate(page, condition);
        co_await answer.finish();
        try {
            if (answer.result().toBool()) co_return true;
        } catch (const BrowserSilence &) {
            throw;
        } catch (const BrowserFailure &) {
            if (page.tools->isOver()) throw;
        }
    }
    co_return false;
}
