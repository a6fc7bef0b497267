#include "features/research/domain/gig_pages.h"

#include "core/values/html_document.h"

namespace {

QString textIn(const HtmlElement &element, const char *selector) { return element.first(selector).text().trimmed(); }

std::optional<ArtistSearchResult> artistIn(const HtmlElement &result) {
    bool isNumber = false;
    const qint64 id = result.first("a.thumb.search-link").attribute("data-id").toLongLong(&isNumber);
    const QString name = textIn(result, "p.summary a strong");
    if (!isNumber || name.isEmpty()) return {};
    ArtistSearchResult artist{.name = name, .dataId = id};
    QString picture = result.first("img.profile-pic").attribute("src");
    if (picture.startsWith("//")) picture.prepend("https:");
    if (!picture.isEmpty()) artist.imageUrl = picture;
    return artist;
}

JsonObject gigRow(const HtmlElement &event) {
    static const QRegularExpression venueId("/venues/(\\d+)");
    const HtmlElement venue = event.first("p.location .venue-name a");
    const HtmlElement place = event.first("p.location a[href*=\"/metro-areas/\"]");
    const HtmlElement town = place.first("span");
    return {{"Date", event.attribute("title").trimmed()},
            {"Event/Artist", textIn(event, "p.artists.summary strong")},
            {"Venue", venue.text().trimmed()},
            {"Location", (town ? town : place).text().trimmed()},
            {"Venue ID", venueId.match(venue.attribute("href")).captured(1)},
            {"Capacity", ""},
            {"Address", ""},
            {"Contact Phone", ""},
            {"Latitude", ""},
            {"Longitude", ""}};
}

QStringList slugsOfCards(const QList<HtmlElement> &cards) {
    QStringList slugs;
    for (const HtmlElement &card : cards) {
        bool isNumber = false;
        const qint64 id = card.attribute("data-artist-id").toLongLong(&isNumber);
        const QString name = card.first(".related-artists-v2__artist-name").text().simplified();
        if (isNumber && !name.isEmpty()) slugs << ArtistSearchResult{.name = name, .dataId = id}.slug();
    }
    return slugs;
}

QStringList slugsOfLinks(const HtmlElement &related) { // as the site had them before
    static const QRegularExpression artist("/artists/(\\d+-[a-zA-Z0-9-]+)");
    QStringList slugs;
    for (const HtmlElement &link : related.select("a[href^=\"/artists/\"]")) {
        const QString address = link.attribute("href");
        const auto match = artist.match(address);
        if (match.hasMatch() && !address.contains("/calendar") && !address.contains("/gigography"))
            slugs << match.captured(1);
    }
    return slugs;
}

} // namespace

QList<ArtistSearchResult> artistsFound(const QString &html) {
    QList<ArtistSearchResult> artists;
    for (const HtmlElement &result : HtmlDocument(html).select("li.artist"))
        if (const auto artist = artistIn(result)) artists << *artist;
    return artists;
}

int gigPageCount(const QString &html) {
    const HtmlDocument page(html);
    const auto links = page.select("div.pagination a[href*=\"?page=\"]");
    if (links.isEmpty()) return page.first("#event-listings ul.event-listings li[title]") ? 1 : 0;
    int last = 1;
    for (const HtmlElement &link : links) last = std::max(last, link.text().trimmed().toInt()); // "Next" is 0
    return last;
}

std::optional<QList<JsonObject>> gigRows(const QString &html) {
    if (!html.contains("Gigography")) return {};
    QList<JsonObject> rows;
    for (const HtmlElement &event : HtmlDocument(html).select("#event-listings ul.event-listings li[title]"))
        rows << gigRow(event);
    return rows;
}

QStringList similarArtistSlugs(const QString &html, const QString &ownSlug) {
    const HtmlDocument page(html);
    const auto cards = page.select(".related-artists-v2__artist-card");
    QStringList slugs = cards.isEmpty() ? slugsOfLinks(page.first(".related-artists")) : slugsOfCards(cards);
    slugs.removeDuplicates();
    slugs.removeAll(ownSlug);
    return slugs;
}
