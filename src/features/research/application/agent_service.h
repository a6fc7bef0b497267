#pragma once
// The research agent: it finds artists, the rooms they played, free dates and booking contacts on public web pages. It
// shows and stores nothing; what it finds goes back to whoever asked, by venue key. Its operations lie in one source
// file for each topic; how a page is read is a pure function in research/domain, tested on saved pages.
#include "core/async/on_worker.h"
#include "core/platform/installation.h"
#include "core/services/api_service.h"
#include "features/research/data/page_source.h"
#include "features/research/domain/page_text.h"

class AgentService : public QObject {
public:
    struct Needs {
        Installation installation; // the addresses of gig sites and web searches
        std::shared_ptr<ApiService> api;
        std::shared_ptr<PageSource> pages;
    };
    explicit AgentService(Needs needs) : needs(std::move(needs)) {}

    // A run that reads many pages keeps the shared browser open from the first to the last of them:
    //     const auto webView = agent.initSharedWebView();
    // The browser is closed when the last run lets go of it. A single page needs none of this.
    using SharedWebView = std::shared_ptr<const void>;
    [[nodiscard]] SharedWebView initSharedWebView() { return needs.pages->holdBrowser(); }

private:
    // What the reader finds on the page; it runs on a worker. Nothing when the page is missing, or when a bot check
    // seems to stand in its place.
    //     const auto venues = co_await readPage({.address = address, .stop = stop}, &venuesOfMetroArea);
    template<class Reader>
    auto readPage(PageRequest request, Reader reader)
        -> Task<std::optional<std::invoke_result_t<Reader, const QString &>>> {
        using Found = std::invoke_result_t<Reader, const QString &>;
        auto html = co_await needs.pages->fetchPageContent(std::move(request));
        if (!html) co_return {};
        co_return co_await onWorker([page = *std::move(html), reader]() mutable -> std::optional<Found> {
            const QString html = std::move(page); // a long one is freed here as well
            Found found = reader(html);
            if (found == Found() && mayBeBotCheck(html)) return {};
            return found;
        });
    }

    const Needs needs;
};

std::shared_ptr<AgentService> makeAgentService(Ref &ref);
inline constexpr Service<AgentService> agentServiceProvider{&makeAgentService};
