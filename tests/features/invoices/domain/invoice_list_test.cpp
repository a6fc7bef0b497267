#include "features/invoices/domain/invoice_list.h"

#include "features/invoices/domain/client_fee.h"
#include "features/invoices/domain/show_pricing.h"
#include "features/itinerary/sample_itinerary.h"
#include "features/papers/domain/recipient.h"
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

TEST(InvoiceList, TellsWhatTheTourKnowsOtherwiseByNow) {
    Tour tour = sampleTour({show(1, "Hall", "Leeds"), show(2, "Club", "York"), day(3, dayOff)});
    for (auto &venue : tour.savedVenues) {
        Venue reachable = *venue;
        reachable.contactEmail = "new@example.org";
        venue = shared(reachable);
    }
    for (const int day : {1, 2}) tour = withShowPrice(std::move(tour), day, {.price = 500});
    ItineraryDays days = itineraryOf(tour);
    for (auto &each : days) {
        ItineraryItem named = *each;
        if (isShow(named)) named.pricingDescription = usualFeeText(named.date);
        each = shared(named);
    }
    tour = withItinerary(std::move(tour), days);
    const auto invoice = [&tour](const QString &number, const char *client, double price, const char *email) {
        const auto fee = feeOf(*recipientOf(tour, "venue", client), tour).items.first();
        return shared(Invoice{.invoiceNumber = number,
                              .dueDate = price == 500 ? std::optional(DateTime(QDate(2026, 4, 1))) : std::nullopt,
                              .toName = client,
                              .toEmail = email,
                              .items = {shared(InvoiceItem{.description = fee->description, .unitPrice = price})},
                              .clientId = client,
                              .clientType = "venue"});
    };
    tour.invoices = {invoice("1", "Hall-Leeds", 500, "new@example.org")};
    EXPECT_EQ(invoiceCautions(mailableInvoices(tour), tour), QStringList());
    Invoice mailed = *invoice("2", "Club-York", 400, "old@example.org");
    mailed.sent = true;
    tour.invoices = {shared(mailed)};
    EXPECT_EQ(
        invoiceCautions(mailableInvoices(tour), tour),
        QStringList({"Has got this invoice by email before: Club-York.", "Differs from the agreed fee: Club-York.",
                     "Goes to another address than the tour has now: Club-York (old@example.org).",
                     "Without a due date: 2."}));

    tour = withDaysExchanged(std::move(tour), 2, 3);
    EXPECT_TRUE(invoiceCautions(mailableInvoices(tour), tour)
                    .contains("Written for other dates than the show has now: Club-York."));
}
