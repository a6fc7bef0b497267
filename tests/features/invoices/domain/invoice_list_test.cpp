#include "features/invoices/domain/invoice_list.h"

#include "features/tours/domain/invoice.h"

#include <gtest/gtest.h>

TEST(InvoiceList, TellsWhatIsPaidAndOwed) {
    const auto invoice = [](const char *number, double amount, const char *status, const char *email, int day) {
        return shared(Invoice{.invoiceNumber = number,
                              .toEmail = email,
                              .totalAmount = amount,
                              .issuedStatus = status,
                              .timestamp = DateTime(QDate(2026, 3, day))});
    };
    const Tour tour{.invoices = {invoice("1", 100, "paid", "a@b.example", 1), invoice("2", 50.004, "issued", "", 1),
                                 invoice("3", 20, "not_issued", "Error", 1), invoice("4", 0, "old", "c@d.example", 1),
                                 invoice("0", 0, "not_issued", "e@f.example", 2)}};
    const PaperEntries entries = invoiceEntries(tour);
    QString order;
    for (const auto &each : entries) order += each.title;
    EXPECT_EQ(order, "04321");
    EXPECT_EQ(figuresOf(entries), InvoiceFigures({.invoiced = 170, .collected = 100, .outstanding = 50, .drafts = 3}));
    QString mailable;
    for (const auto &each : mailableInvoices(tour)) mailable += each.title;
    EXPECT_EQ(mailable, "04");
}
