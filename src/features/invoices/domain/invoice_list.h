#pragma once
// A tour's invoices as their page lists them.
#include "features/papers/domain/paper_list.h"

namespace InvoiceFilter { // keys
inline const QString isPaid = "paid", isAwaited = "issued", isDraft = "not_issued";
}

PaperEntries invoiceEntries(const Tour &tour); // newest first

// Those that were not issued yet and have an address, in the same order.
PaperEntries mailableInvoices(const Tour &tour);

QStringList invoiceCautions(const PaperEntries &invoices, const Tour &tour); // what may keep the user from mailing them

struct InvoiceFigures {
    double invoiced = 0, collected = 0, outstanding = 0;
    int drafts = 0;
    bool operator==(const InvoiceFigures &) const = default;
};
InvoiceFigures figuresOf(const PaperEntries &invoices);
