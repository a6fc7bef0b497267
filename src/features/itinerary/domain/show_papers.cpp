#include "features/itinerary/domain/show_papers.h"

#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/venue.h"

namespace {

QString loose(const std::optional<QString> &text) { return text.value_or(QString()).trimmed().toLower(); }

PaperStatus statusOf(const QString &stored) {
    const QString status = stored.toLower();
    if (status == "issued") return PaperStatus::Issued;
    const bool isDone = status == "paid" || status == "signed" || status == "executed";
    return isDone ? PaperStatus::Done : PaperStatus::Open;
}

QString textOf(PaperStatus status, DocumentKind kind) {
    if (status == PaperStatus::Open) return "Not Issued";
    if (status == PaperStatus::Issued || kind == DocumentKind::pressRelease) return "Issued";
    return kind == DocumentKind::invoice ? "Paid" : "Signed";
}

ShowPaper paper(DocumentKind kind, const char *name, const QString &id, const QString &stored) {
    const PaperStatus status = statusOf(stored);
    return {
        .kind = kind, .id = id, .stored = stored, .status = status, .name = name, .statusText = textOf(status, kind)};
}

// Changes the record that is meant, when it is there.
template<class T, class Id, class Change>
void changeRecord(Records<T> &records, Id T::*id, const Id &wanted, Change change) {
    const auto found = std::ranges::find_if(records, [&](const auto &record) { return (*record).*id == wanted; });
    if (found == records.end()) return;
    T changed = **found;
    change(changed);
    if (changed != **found) *found = shared(std::move(changed));
}

QString storedStatus(IssuedStatusAction action, DocumentKind kind) { // empty when this kind doesn't know it
    if (action == IssuedStatusAction::markNotIssued) return "not_issued";
    if (action == IssuedStatusAction::markIssued) return "issued";
    if (action == IssuedStatusAction::markPaid && kind == DocumentKind::invoice) return "paid";
    if (action == IssuedStatusAction::markSigned && kind == DocumentKind::contract) return "signed";
    return {};
}

} // namespace

ShowPapers papersOf(const ItineraryItem &show, const Shared<Venue> &venue, const Tour &tour) {
    if (!isShow(show)) return {};
    const std::optional<QString> key = venue ? std::optional(venue->key()) : std::nullopt;
    const QString name = loose(show.venueName);
    const auto isFor = [&](const std::optional<QString> &clientId, const std::optional<QString> &clientName) {
        return (key && clientId == key) || (!name.isEmpty() && loose(clientName) == name);
    };

    ShowPapers papers;
    for (auto each = tour.documents.crbegin(); each != tour.documents.crend(); ++each) { // new ones go to the end
        const SavedDocument &contract = **each;
        if (!isFor(contract.clientId, contract.clientName)) continue;
        papers << paper(DocumentKind::contract, "Contract", QString::number(contract.id), contract.issuedStatus);
        break;
    }
    for (auto each = tour.invoices.crbegin(); each != tour.invoices.crend(); ++each) {
        const Invoice &invoice = **each;
        if (!isFor(invoice.clientId, invoice.toName)) continue;
        papers << paper(DocumentKind::invoice, "Invoice", invoice.invoiceNumber, invoice.issuedStatus);
        break;
    }
    for (const auto &release : tour.savedPressReleases) {
        const bool isTitled = !name.isEmpty() && release->title.contains(name, Qt::CaseInsensitive);
        if (!isFor(release->clientId, {}) && !isTitled) continue;
        papers << paper(DocumentKind::pressRelease, "Press Release", QString::number(release->id),
                        release->issuedStatus);
        break;
    }
    return papers;
}

Tour withPaperStatus(Tour tour, const ShowPaper &paper, IssuedStatusAction action) {
    const QString status = storedStatus(action, paper.kind);
    if (status.isEmpty()) return tour;
    if (paper.kind == DocumentKind::invoice) {
        changeRecord(tour.invoices, &Invoice::invoiceNumber, paper.id, [&status](Invoice &invoice) {
            invoice.issuedStatus = status;
            invoice.paid = status == "paid";
        });
    } else if (paper.kind == DocumentKind::contract) {
        changeRecord(tour.documents, &SavedDocument::id, paper.id.toLongLong(), [&status](SavedDocument &contract) {
            contract.issuedStatus = status;
            contract.isSigned = status == "signed";
        });
    } else {
        changeRecord(tour.savedPressReleases, &SavedPressRelease::id, paper.id.toLongLong(),
                     [&status](SavedPressRelease &release) { release.issuedStatus = status; });
    }
    return tour;
}
