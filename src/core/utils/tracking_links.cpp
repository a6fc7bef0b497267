#include "core/utils/tracking_links.h"

#include <QUrlQuery>

namespace {

using Items = QList<std::pair<QString, QString>>; // percent-encoded, so that nothing else changes

bool isOwn(const QUrl &address, const QString &siteDomain) {
    return !siteDomain.isEmpty() && address.host().contains(siteDomain, Qt::CaseInsensitive);
}

void markSource(Items &items) {
    const auto isSource = [](const auto &item) { return item.first == "source"; };
    const auto first = std::find_if(items.begin(), items.end(), isSource);
    if (items.contains({"source", "app"})) return;
    if (first == items.end()) {
        items.emplaceBack("source", "app");
    } else {
        first->second = "app";
        items.erase(std::remove_if(first + 1, items.end(), isSource), items.end());
    }
}

QString trackedValue(const QString &encoded, const QString &siteDomain) {
    const QUrl address(QUrl::fromPercentEncoding(encoded.toUtf8()), QUrl::StrictMode);
    if (!address.isValid() || !isOwn(address, siteDomain)) return encoded;
    return QString::fromUtf8(QUrl::toPercentEncoding(withTracking(address, siteDomain).toString(QUrl::FullyEncoded)));
}

} // namespace

QUrl withTracking(const QUrl &address, const QString &siteDomain) {
    if (!isOwn(address, siteDomain)) return address;
    Items items = QUrlQuery(address).queryItems(QUrl::FullyEncoded);
    const Items before = items;
    markSource(items);
    for (auto &[name, value] : items)
        if (name == "redirect_url") value = trackedValue(value, siteDomain);
    if (items == before) return address;
    QUrlQuery query;
    query.setQueryItems(items);
    QUrl tracked = address;
    tracked.setQuery(query);
    return tracked;
}
