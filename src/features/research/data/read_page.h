#pragma once
#include "core/async/on_worker.h"
#include "features/research/data/page_source.h"
#include "features/research/domain/page_text.h"

#include <QThreadPool>

// Apart from those that write files: a stranger's page can keep its reader busy for long.
inline QThreadPool *pageReaders() {
    static QThreadPool readers;
    return &readers;
}

// What the reader finds on a page; it runs on a worker. Nothing when the page is missing, or when a bot check seems to
// stand in its place.
//     const auto venues = co_await readPage(pages, {.address = address, .stop = stop}, &venuesOfMetroArea);
template<class Reader>
auto readPage(std::shared_ptr<PageSource> pages, PageFetch request, Reader reader)
    -> Task<std::optional<std::invoke_result_t<Reader, const QString &>>> {
    using Found = std::invoke_result_t<Reader, const QString &>;
    auto html = co_await pages->fetchPageContent(std::move(request));
    if (!html) co_return {};
    co_return co_await onWorker(
        [page = *std::move(html), reader]() mutable -> std::optional<Found> {
            const QString html = std::move(page); // a long one is freed here as well
            Found found = reader(html);
            if (found == Found() && mayBeBotCheck(html)) return {};
            return found;
        },
        pageReaders());
}
