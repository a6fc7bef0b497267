#include "features/invoices/domain/invoice_list.h"

#include "core/utils/formatters.h"
#include "core/utils/number_format.h"
#include "core/values/stable_sort.h"
#include "features/invoices/domain/client_fee.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/domain/recipient.h"
#include "features/papers/domain/tour_papers.h"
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

bool isFee(const InvoiceItem &item) { return item.description.startsWith("Performance Fee"); }

// The usual line of a fee names its night.
bool isForOtherNights(const Invoice &invoice, const ClientFee &fee) {
    const auto isAgreed = [&fee](const InvoiceItem &item) {
        return std::ranges::any_of(fee.items,
                                   [&](const auto &agreed) { return agreed->description == item.description; });
    };
    return std::ranges::any_of(fee.items, [](const auto &agreed) { return isFee(*agreed); }) &&
           std::ranges::any_of(invoice.items, [&](const auto &item) { return isFee(*item) && !isAgreed(*item); });
}

bool hasOtherFee(const Invoice &invoice, const ClientFee &fee) {
    const bool isOneNight = fee.items.size() == 1;
    const auto differs = [isOneNight](const InvoiceItem &item, const InvoiceItem &agreed) {
        const bool isSame = item.description == agreed.description || (isOneNight && isFee(item) && isFee(agreed));
        return isSame && agreed.unitPrice && inCents(item.unitPrice.value_or(0)) != inCents(*agreed.unitPrice);
    };
    return std::ranges::any_of(invoice.items, [&](const auto &item) {
        return std::ranges::any_of(fee.items, [&](const auto &agreed) { return differs(*item, *agreed); });
    });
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

QStringList invoiceCautions(const PaperEntries &invoices, const Tour &tour) {
    QStringList sent, twice, moved, otherFee, otherAddress, undated;
    for (const auto &[one, other] : doubledBills(tour))
        for (const PaperEntry &each : invoices)
            if (each.key == keyOf(*one) || each.key == keyOf(*other)) twice << each.client;
    for (const PaperEntry &each : invoices) {
        const auto invoice = paperIn(tour.invoices, each.key);
        if (!invoice) continue;
        if (invoice->sent) sent << each.client;
        const auto client = recipientOf(tour, invoice->clientType, invoice->clientId);
        const ClientFee fee = client ? feeOf(*client, tour) : ClientFee();
        if (isForOtherNights(*invoice, fee)) moved << each.client;
        if (hasOtherFee(*invoice, fee)) otherFee << each.client;
        if (client && !client->email.isEmpty() && client->email.compare(each.email, Qt::CaseInsensitive) != 0)
            otherAddress << each.client + " (" + each.email + ')';
        if (!invoice->dueDate) undated << invoice->invoiceNumber;
    }
    QStringList cautions;
    const auto tell = [&cautions](const QString &what, QStringList whom) {
        whom.removeDuplicates();
        if (!whom.isEmpty()) cautions << what + ": " + inOneLine(whom) + '.';
    };
    tell("Has got this invoice by email before", sent);
    tell("Billed for the same item in two invoices", twice);
    tell("Written for other dates than the show has now", moved);
    tell("Differs from the agreed fee", otherFee);
    tell("Goes to another address than the tour has now", otherAddress);
    tell("Without a due date", undated);
    return cautions;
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
