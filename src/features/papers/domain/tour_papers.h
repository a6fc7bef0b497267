#pragma once
// The papers of a tour: contracts, invoices and press releases. Two machines may give one id or number to two papers, so
// each is found again by a PaperKey, and a change reaches the one that is meant:
//
//     co_await tour.change([key = keyOf(*invoice)](Tour tour) {
//         return withInvoice(std::move(tour), key, [](Invoice &invoice) { invoice.sent = true; });
//     });
//
// What becomes of a paper (issued, signed, paid) is told and changed through paper_status.h.
#include "features/shared/domain/issued_status.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/tour.h"

struct PaperKey {
    DocumentKind kind = DocumentKind::contract;
    QString id;     // of an invoice its number
    QString client; // whom it is for; two may have got one number
    DateTime time;  // when it was made, or an invoice saved
    QString text() const;
    bool operator==(const PaperKey &) const = default;
};
size_t qHash(const PaperKey &key, size_t seed = 0);

PaperKey keyOf(const SavedDocument &contract);
PaperKey keyOf(const Invoice &invoice);
PaperKey keyOf(const SavedPressRelease &release);

// As MailItem has it. A contract whose text or signature has changed since is another one to its client, as is an invoice
// that was saved anew.
QString mailKeyOf(const Tour &tour, const PaperKey &paper);

// Where it is among them, -1 when it is gone. An invoice that was saved anew elsewhere has another time, and is still
// found when no other has its number and client. The others keep theirs: one with another time is another paper.
template<class Paper> qsizetype placeOf(const QList<Shared<Paper>> &papers, const PaperKey &key) {
    qsizetype alike = -1, count = 0;
    for (qsizetype place = 0; place < papers.size(); ++place) {
        const PaperKey each = keyOf(*papers[place]);
        if (each == key) return place;
        if (each.id != key.id || each.client != key.client) continue;
        alike = place;
        ++count;
    }
    return count == 1 && key.kind == DocumentKind::invoice ? alike : -1;
}
template<class Paper> Shared<Paper> paperIn(const QList<Shared<Paper>> &papers, const PaperKey &key) {
    const qsizetype place = placeOf(papers, key);
    return place < 0 ? nullptr : papers[place];
}

// Each stays at its place. Nothing happens when it is gone.
Tour withContract(Tour tour, const PaperKey &key, const std::function<void(SavedDocument &)> &change);
Tour withInvoice(Tour tour, const PaperKey &key, const std::function<void(Invoice &)> &change);
Tour withRelease(Tour tour, const PaperKey &key, const std::function<void(SavedPressRelease &)> &change);
Tour withoutPaper(Tour tour, const PaperKey &key);

// Their ids are those they have, or the next free ones. New contracts go to the end of their list, releases to its start.
Tour withNewContract(Tour tour, SavedDocument contract);
Tour withNewRelease(Tour tour, SavedPressRelease release);
