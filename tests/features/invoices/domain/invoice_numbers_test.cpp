#include "features/invoices/domain/invoice_numbers.h"

#include "features/tours/domain/invoice.h"

#include <gtest/gtest.h>

namespace {

Records<Invoice> numbered(const QStringList &numbers) { // the newest first
    Records<Invoice> invoices;
    for (const QString &number : numbers)
        invoices << shared(
            Invoice{.invoiceNumber = number, .timestamp = DateTime(QDate(2026, 3, 1)).addDays(-invoices.size())});
    return invoices;
}

TEST(InvoiceNumbers, TheNextOneFollowsTheHighest) {
    const std::pair<QStringList, const char *> cases[] = {
        {{}, "INV-100"},
        {{"INV-101", "INV-100"}, "INV-102"},
        {{"INV-7", "INV-099"}, "INV-100"},
        {{"INV-009"}, "INV-010"},
        {{"2024-0009", "12"}, "13"},
        {{"A-5", "B-005"}, "A-6"},
        {{"B-005", "A-5"}, "B-006"},
        {{"GH-09/2026", "GH-10/2026"}, "GH-11/2026"},
        {{"2/2027", "17/2026"}, "3/2027"},
        {{"17/2026", "INV-3000"}, "INV-3001"},
        {{"Hall", "Club", "Barn"}, "INV-103"},
        {{"X99999999999999999999999"}, "INV-101"},
        {{"Hall", "INV-9223372036854775807"}, "INV-102"},
    };
    for (const auto &[numbers, next] : cases)
        EXPECT_EQ(nextInvoiceNumber(numbered(numbers)), next) << numbers.join(' ');
}

TEST(InvoiceNumbers, CountOnAtTheirEnd) {
    const std::tuple<const char *, int, const char *> cases[] = {
        {" INV-7 ", 0, " INV-7 "}, {" INV-7 ", 1, "INV-8"},       {"INV-99", 1, "INV-100"},
        {"12345", 2, "12347"},     {"ABC", 2, "ABC_2"},           {"2026-0009", 1, "2026-0010"},
        {"17/2026", 1, "18/2026"}, {"099-2026 ", 1, "100-2026"},  {"INV-2026", 1, "INV-2027"},
        {"2026/17", 1, "2026/18"}, {"2026-2031", 1, "2026-2032"},
    };
    for (const auto &[number, steps, expected] : cases) EXPECT_EQ(incrementedNumber(number, steps), expected) << number;
}

TEST(InvoiceNumbers, NoneIsGivenTwice) {
    FreeNumbers numbers(numbered({"INV-102", "inv-100 "}));
    EXPECT_FALSE(numbers.take("INV-100"));
    EXPECT_EQ(numbers.takeFrom("INV-100"), "INV-101");
    EXPECT_EQ(numbers.takeFrom("INV-100"), "INV-103");
    EXPECT_TRUE(numbers.take("INV-104"));
    EXPECT_EQ(numbers.takeFrom("INV-104"), "INV-105");
    for (const char *number : {"9/2026", "10/2026"}) EXPECT_EQ(numbers.takeFrom("9/2026"), number);
}

} // namespace
