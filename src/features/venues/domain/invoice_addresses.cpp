#include "features/venues/domain/invoice_addresses.h"

#include "features/papers/domain/paper_status.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

namespace {

QString addressOf(const Venue &venue) {
    return isKnown(venue.contactEmail) ? venue.contactEmail->trimmed() : QString();
}

struct NewAddress {
    Invoice client; // as an invoice names the venue
    QString former, latest;
};

QList<NewAddress> newAddresses(const Tour &tour, const Tour &before) {
    QHash<QString, Shared<Venue>> known;
    for (const auto &venue : before.savedVenues) known.insert(venue->key(), venue);
    QList<NewAddress> changed;
    for (const auto &venue : tour.savedVenues) {
        const auto was = known.value(venue->key());
        if (!was || was == venue || addressOf(*was) == addressOf(*venue)) continue;
        changed.append({.client = {.toName = venue->venueName,
                                   .toAddress = venue->location,
                                   .clientId = venue->key(),
                                   .clientType = "venue"},
                        .former = addressOf(*was),
                        .latest = addressOf(*venue)});
    }
    return changed;
}

bool mayFollow(const Invoice &invoice) {
    return invoice.clientType == "venue" && statusOf(invoice) == PaperStatus::Open;
}

} // namespace

Tour withInvoicesReaddressed(Tour tour, const Tour &before) {
    if (std::ranges::none_of(tour.invoices, [](const auto &each) { return mayFollow(*each); })) return tour;
    const auto changed = newAddresses(tour, before);
    for (auto &invoice : tour.invoices) {
        if (!mayFollow(*invoice)) continue;
        const auto news = std::ranges::find_if(changed, [&invoice](const NewAddress &each) {
            return haveSameClient(*invoice, each.client) &&
                   invoice->toEmail.trimmed().compare(each.former, Qt::CaseInsensitive) == 0;
        });
        if (news == changed.end()) continue;
        Invoice readdressed = *invoice;
        readdressed.toEmail = news->latest;
        invoice = shared(std::move(readdressed));
    }
    return tour;
}
