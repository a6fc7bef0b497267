#include "features/tours/domain/doubled_numbers.h"

#include "features/tours/domain/invoice.h"

#include <gtest/gtest.h>

namespace {

Shared<Invoice> bill(const QString &number, const QString &client,
                     const QList<std::pair<const char *, double>> &items) {
    Invoice invoice{.invoiceNumber = number,
                    .toName = client.section('/', 0, 0),
                    .toAddress = "Leeds",
                    .clientId = client.section('/', 1),
                    .clientType = "venue"};
    for (const auto &[text, price] : items)
        invoice.items << shared(InvoiceItem{.description = text, .quantity = 1, .unitPrice = price});
    return shared(invoice);
}

TEST(DoubledNumbers, TellsWhoIsBilledTheSameTwice) {
    const auto known = bill("7", "Hall/id-1", {{"Performance Fee Mar 3", 1000}, {"Hotel", 80}});
    const struct {
        const char *what;
        Shared<Invoice> other;
        bool isDoubled;
    } cases[] = {
        {"one night of two", bill("9", "Hall/id-1", {{"Solo", 50}, {"performance fee mar 3 ", 1000}}), true},
        {"a venue that was saved anew", bill("9", "Hall/id-2", {{"Hotel", 80}}), true},
        {"and renamed", bill("9", "Old Hall/id-1", {{"Hotel", 80}}), true},
        {"a deposit or the rest", bill("9", "Hall/id-1", {{"Performance Fee Mar 3", 300}}), false},
        {"another night", bill("9", "Hall/id-1", {{"Performance Fee Mar 4", 1000}}), false},
        {"another client", bill("9", "Club/id-3", {{"Hotel", 80}}), false},
    };
    for (const auto &[what, other, isDoubled] : cases) {
        const Tour before{.invoices = {known}}, now{.invoices = {known, other}}, joined{.invoices = {other, known}};
        EXPECT_EQ(doubledBills(before, now).size(), isDoubled) << what;
        EXPECT_EQ(doubledBills(now, joined), QStringList()) << what << ", told once";
    }
    const auto hotel = [](const char *number) { return bill(number, "Hall/id-1", {{"Hotel", 80}}); };
    EXPECT_EQ(doubledBills({.invoices = {known}}, {.invoices = {known, hotel("9"), hotel("8")}}),
              QStringList("Hall in 7, 9 and 8"));
    const Tour unpriced{.invoices = {bill("7", "Hall/id-1", {{"Hotel", 0}}), bill("9", "Hall/id-1", {{"Hotel", 0}})}};
    EXPECT_TRUE(doubledBills(unpriced).isEmpty());
}

} // namespace
