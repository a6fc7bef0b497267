#include "features/tours/domain/document_changes.h"

#include "features/tours/domain/invoice.h"
#include "features/tours/domain/saved_document.h"

namespace {

auto hasNumber(const QString &number) {
    return [number](const Shared<Invoice> &invoice) { return invoice->invoiceNumber == number; };
}

} // namespace

Tour withDocument(Tour tour, SavedDocument document) {
    tour = withoutDocument(std::move(tour), document.id);
    tour.documents << shared(std::move(document));
    return tour;
}

Tour withoutDocument(Tour tour, qint64 id) {
    tour.documents.removeIf([id](const Shared<SavedDocument> &document) { return document->id == id; });
    return tour;
}

Tour withInvoice(Tour tour, Invoice invoice) {
    tour = withoutInvoice(std::move(tour), invoice.invoiceNumber);
    tour.invoices << shared(std::move(invoice));
    return tour;
}

Tour withInvoiceSent(Tour tour, const QString &invoiceNumber) {
    const auto known = std::ranges::find_if(tour.invoices, hasNumber(invoiceNumber));
    if (known == tour.invoices.end() || (*known)->sent) return tour;
    Invoice sent = **known;
    sent.sent = true;
    *known = shared(std::move(sent));
    return tour;
}

Tour withoutInvoice(Tour tour, const QString &invoiceNumber) {
    tour.invoices.removeIf(hasNumber(invoiceNumber));
    return tour;
}
