#pragma once
// Gives the text of public web pages, as a browser shows them, and paces those who read many:
//
//     if (!co_await pages->randomDelay(4000ms, 2000ms, stop)) co_return {};
//     const auto html = co_await pages->fetchPageContent({.address = address, .stop = stop});
//     if (!html) co_return {};                                      // missing, which is never the same as empty
//     co_return co_await onWorker([html = *html] { return readVenue(html); });
//
// tests/support/scripted_pages.h plays one.
#include "core/async/task.h"

#include <chrono>
#include <optional>
#include <stop_token>

struct PageFetch {
    QString address;                  // complete: https://...
    const char *waitForSelector = ""; // what the page builds late; else it gets a short while to settle
    std::stop_token stop = {};
};

class PageSource {
public:
    PageSource() = default;
    PageSource(const PageSource &) = delete;
    PageSource &operator=(const PageSource &) = delete;
    virtual ~PageSource() = default;

    // The page's HTML; nothing after several attempts that failed, or when the run is stopped. Never throws.
    virtual Task<std::optional<QString>> fetchPageContent(PageFetch request) = 0;

    // Waits at least as long as the lower bound and less long than the upper one. False as soon as the run is stopped.
    virtual Task<bool> randomDelay(std::chrono::milliseconds upper, std::chrono::milliseconds lower,
                                   std::stop_token stop) = 0;

    // Keeps the browser running between the pages of a run. It is closed when the last of these goes.
    [[nodiscard]] virtual std::shared_ptr<const void> holdBrowser() { return {}; }
};
