#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "features/research/application/agent_service.h"
#include "features/research/domain/gig_pages.h"
#include "features/tours/domain/venue_rows.h"

using namespace std::chrono_literals;

namespace {

constexpr int mostPages = 50; // of one artist's history

} // namespace

QString AgentService::onGigSite(const QString &path) const { return needs.installation.gigSite.toString() + path; }

Task<std::optional<QList<ArtistSearchResult>>> AgentService::searchArtists(QString text, std::stop_token stop) {
    const QString address = onGigSite("/search" + query({{"utf8", "✓"}, {"type", "initial"}, {"query", text}}));
    co_return co_await readPage({.address = address, .stop = stop}, &artistsFound);
}

Task<int> AgentService::getTotalGigographyPages(QString slug, std::stop_token stop) {
    const QString address = onGigSite("/artists/" + segment(slug) + "/gigography");
    co_return (co_await readPage({.address = address, .stop = stop}, &gigPageCount)).value_or(1);
}

Task<AgentService::CollectedGigs> AgentService::collectGigsForSingleArtist(QString slug, int pages, Order order,
                                                                           OnPage onPage, std::stop_token stop) {
    const QString artist = artistNameOfSlug(slug);
    debugPrint("[SCRAPER] 🏁  Starting collection for artist: " + artist);
    CollectedGigs gigs;
    for (int i = 0; i < std::min(pages, mostPages); ++i) {
        if (stop.stop_requested()) break;
        const int page = order == Order::OldestFirst ? pages - i : i + 1;
        onPage(artist, page);
        debugPrint(QStringLiteral("[DISCOVERY] 📄 Processing Batch %1 of %2...").arg(page).arg(pages));
        const QString address = onGigSite("/artists/" + segment(slug) + "/gigography?page=" + QByteArray::number(page));
        const auto found = co_await readPage({.address = address, .stop = stop}, &gigRows);
        if (!found || !*found) gigs.lacksPages = true; // something else may stand in a page's place
        if (!found) break;                             // the site is out of reach
        if (!*found || (*found)->isEmpty()) continue;
        gigs.rows << **found;
        if (!co_await needs.pages->randomDelay(7000ms, 3000ms, stop)) break;
    }
    gigs.sawEveryPage = pages <= mostPages && !gigs.lacksPages && !stop.stop_requested();
    co_return gigs;
}

Task<std::optional<QStringList>> AgentService::fetchSimilarArtists(QString slug, std::stop_token stop) {
    const QString address = onGigSite("/artists/" + segment(slug));
    debugPrint("[AgentService] Fetching similar artists from: " + address);
    const auto found = co_await readPage({.address = address, .stop = stop},
                                         [slug](const QString &html) { return similarArtistSlugs(html, slug); });
    if (found)
        debugPrint(QStringLiteral("[AgentService] Found %1 similar artists: ").arg(found->size()) + found->join(", "));
    co_return found;
}
