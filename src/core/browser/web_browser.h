#pragma once
// The browser in which pages of strangers are read. It runs as long as somebody holds it:
//     const auto held = browser->hold();
//     const VisitedPage page = co_await browser->visit({.address = "https://example.org"});
#include "core/async/clock.h"
#include "core/browser/dev_tools.h"

struct PageVisit {
    QString address;
    QString selector; // waits for an element that matches it; else the page gets a while to settle
    std::chrono::milliseconds patience = std::chrono::seconds(10); // with a page that hangs
};

struct VisitedPage {
    int status = 0; // as the site answered; 0 when it didn't
    QString type;   // "text/html"
    QString html;   // empty when it is too long
};

class WebBrowser : public QObject {
public:
    struct Needs {
        std::function<BrowserProgram()> program; // asked at each start; without a path there is none
        std::shared_ptr<Clock> clock;
        std::chrono::milliseconds idleTime = std::chrono::seconds(5); // before it is closed
        std::chrono::milliseconds settleTime{1500};                   // for a page that goes on building itself
    };
    explicit WebBrowser(Needs needs) : needs(std::move(needs)) {}

    // Starts the browser unless it runs. It is closed soon after the last of these has gone.
    using Hold = std::shared_ptr<const void>;
    [[nodiscard]] Hold hold();

    Task<bool> isReady(); // once it has started; false when it can't
    // The page as it is once it is built, or as far as it came within its time. Throws BrowserFailure.
    Task<VisitedPage> visit(PageVisit visit);

private:
    using Tools = std::shared_ptr<DevTools>;
    Task<> closeUnlessHeld();
    Task<Tools> running();
    Task<Tools> start();
    Task<VisitedPage> read(Tools tools, JsonObject target, PageVisit visit);
    struct OpenPage {
        Tools tools;
        QString session;
        std::chrono::milliseconds patience;
    };
    Task<Json> evaluate(OpenPage page, QString script);
    Task<bool> until(OpenPage page, QString condition, std::chrono::milliseconds limit);

    const Needs needs;
    std::weak_ptr<const void> held;
    int releases = 0;
    std::optional<Task<Tools>> launch;
};
