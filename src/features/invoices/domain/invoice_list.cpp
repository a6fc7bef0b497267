#include "features/invoices/domain/invoice_list.h"

#include "core/utils/formatters.h"
#include "core/utils/number_format.h"
#include "core/values/stable_sort.h"
#include "features/papers/domain/paper_status.h"
#include "features/tours/domain/doubled_numbers.h"
#include "features/tours/domain/venue_findings.h"

namespace {

QList<Shared<Invoice>> newestFirst(const Tour &tour) {
    QList<Shared<Invoice>> invoices(tour.invoices.rbegin(), tour.invoices.rend()); // new ones go to the end
    stableSort(invoices, [](const auto &a, const auto &b) { return a->timestamp.isAfter(b->timestamp); });
    return invoices;
}

QString filterOf(const Invoice &invoice) {
    const PaperStatus status = statusOf(invoice);
    if (status == PaperStatus::Done) return InvoiceFilter::isPaid;
    return status == PaperStatus::Issued ? InvoiceFilter::isAwaited : InvoiceFilter::isDraft;
}

PaperEntries entriesOf(const QList<Shared<Invoice>> &invoices) {
    PaperEntries entries;
    for (const auto &invoice : invoices)
        entries.append({.key = keyOf(*invoice),
                        .title = invoice->invoiceNumber,
                        .client = invoice->toName,
                        .clientType = invoice->clientType.value_or(QString()),
                        .filters = {filterOf(*invoice)},
                        .amount = inCents(invoice->totalAmount)});
    return entries;
}

} // namespace

PaperEntries invoiceEntries(const Tour &tour) { return entriesOf(newestFirst(tour)); }

PaperEntries mailableInvoices(const Tour &tour) {
    QList<Shared<Invoice>> invoices = newestFirst(tour);
    invoices.removeIf([](const auto &each) { return statusOf(*each) != PaperStatus::Open || !isKnown(each->toEmail); });
    PaperEntries mailable = entriesOf(invoices);
    for (qsizetype i = 0; i < invoices.size(); ++i) mailable[i].email = invoices[i]->toEmail.trimmed();
    return mailable;
}

QString tellBilledTwice(const PaperEntries &invoices, const Tour &tour) {
    QStringList clients;
    for (const auto &[one, other] : doubledBills(tour))
        for (const PaperEntry &each : invoices)
            if (each.key == keyOf(*one) || each.key == keyOf(*other)) clients << each.client;
    clients.removeDuplicates();
    return clients.isEmpty() ? QString() : "Billed for the same item in two invoices: " + inOneLine(clients) + '.';
}

InvoiceFigures figuresOf(const PaperEntries &invoices) {
    InvoiceFigures figures;
    for (const PaperEntry &each : invoices) {
        figures.invoiced += each.amount;
        if (each.filters.contains(InvoiceFilter::isPaid)) figures.collected += each.amount;
        if (each.filters.contains(InvoiceFilter::isAwaited)) figures.outstanding += each.amount;
        if (each.filters.contains(InvoiceFilter::isDraft)) ++figures.drafts;
    }
    return figures;
}
