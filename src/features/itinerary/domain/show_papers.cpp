#include "features/itinerary/domain/show_papers.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

namespace {

QString loose(const std::optional<QString> &text) { return text.value_or(QString()).trimmed().toLower(); }

TourTab tabOf(DocumentKind kind) {
    if (kind == DocumentKind::invoice) return TourTab::Invoices;
    return kind == DocumentKind::contract ? TourTab::Contracts : TourTab::Promote;
}

template<class Paper> ShowPaper toldOf(const Paper &paper, const char *name, const QString &title) {
    const PaperStatus status = statusOf(paper);
    const PaperKey key = keyOf(paper);
    return {.key = key, .title = title, .status = status, .name = name, .statusText = wordFor(status, key.kind)};
}

} // namespace

ShowPapers papersOf(const ItineraryItem &show, const Shared<Venue> &venue, const Tour &tour) {
    if (!isShow(show)) return {};
    const std::optional<QString> key = venue ? std::optional(venue->key()) : std::nullopt;
    const QString name = loose(show.venueName);
    const auto isElsewhere = [&](const std::optional<QString> &clientId) { // a hall of the same name in another town
        return std::ranges::any_of(tour.savedVenues, [&](const auto &each) {
            return each->key() == clientId && areTwoTowns(show.locationName, each->location);
        });
    };
    const auto isFor = [&](const std::optional<QString> &clientId, const std::optional<QString> &clientName) {
        return (key && clientId == key) || (!name.isEmpty() && loose(clientName) == name && !isElsewhere(clientId));
    };

    ShowPapers papers;
    for (auto each = tour.documents.crbegin(); each != tour.documents.crend(); ++each) { // new ones go to the end
        const SavedDocument &contract = **each;
        if (!isFor(contract.clientId, contract.clientName)) continue;
        papers << toldOf(contract, "Contract", contract.documentName);
        break;
    }
    for (auto each = tour.invoices.crbegin(); each != tour.invoices.crend(); ++each) {
        const Invoice &invoice = **each;
        if (!isFor(invoice.clientId, invoice.toName)) continue;
        papers << toldOf(invoice, "Invoice", invoice.invoiceNumber);
        break;
    }
    for (const auto &release : tour.savedPressReleases) {
        const bool isTitled = !name.isEmpty() && release->title.contains(name, Qt::CaseInsensitive);
        if (!isFor(release->clientId, {}) && (!isTitled || isElsewhere(release->clientId))) continue;
        papers << toldOf(*release, "Press Release", release->title);
        break;
    }
    return papers;
}

ShowPapers papersUnder(const ShownTabs &tabs, ShowPapers papers) {
    papers.removeIf([&tabs](const ShowPaper &paper) { return !tabs.contains(tabOf(paper.key.kind)); });
    return papers;
}
