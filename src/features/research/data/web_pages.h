#pragma once
// Public pages from the web: first through the shared browser, then over plain HTTP.
#include "core/browser/web_browser.h"
#include "core/http/http_client.h"
#include "core/http/public_gate.h"
#include "features/research/data/page_source.h"

class WebPages : public QObject, public PageSource {
public:
    struct Needs {
        std::shared_ptr<WebBrowser> browser;
        std::shared_ptr<HttpClient> http;
        std::shared_ptr<Clock> clock;
        std::function<int(int bound)> chance;  // a whole number from 0 up to the bound, which is left out
        double pauseFactor = 1;                // of the time between requests
        std::shared_ptr<PublicGate> gate = {}; // through which both go
    };
    explicit WebPages(Needs needs) : needs(std::move(needs)) {}

    Task<std::optional<QString>> fetchPageContent(PageFetch request) override;
    Task<bool> randomDelay(std::chrono::milliseconds upper, std::chrono::milliseconds lower,
                           std::stop_token stop) override;
    std::shared_ptr<const void> holdBrowser() override { return needs.browser->hold(); }

private:
    Task<std::optional<QString>> fetch(PageFetch request);
    Task<std::optional<QString>> fromBrowser(PageFetch request);
    Task<std::optional<QString>> overHttp(PageFetch request, int attempt);
    Task<bool> rest(std::chrono::milliseconds time, std::stop_token stop);

    const Needs needs;
};

std::shared_ptr<PageSource> makeWebPages(Ref &ref);
inline constexpr Service<PageSource> pageSourceProvider{&makeWebPages};
