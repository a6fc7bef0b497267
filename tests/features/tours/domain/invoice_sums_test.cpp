#include "features/tours/domain/invoice_sums.h"

#include "core/utils/number_format.h"
#include "features/tours/domain/invoice.h"

#include <gtest/gtest.h>

using Line = std::pair<qint64, double>; // how many, and the price of one

// Reckoned by hand; halves of a cent are rounded up.
TEST(InvoiceSums, AddUpToTheCent) {
    const std::tuple<QList<Line>, double, const char *> cases[] = {
        {{{3, 33.33}}, 19, "99.99 + 19.00 = 118.99"},
        {{{1, 0.05}}, 10, "0.05 + 0.01 = 0.06"},
        {{{2, 150}, {1, 99.5}}, 10, "399.50 + 39.95 = 439.45"},
        {{{12, 8.33}, {3, 7.77}}, 8.875, "123.27 + 10.94 = 134.21"},
        {{{1, 100.1}}, 5, "100.10 + 5.01 = 105.11"},
        {{{1, 150000}}, 10, "150000.00 + 15000.00 = 165000.00"},
        {{{7, 14.29}}, 0, "100.03 + 0.00 = 100.03"},
        {{{1, 1234567.89}, {999, 0.01}}, 7.7, "1234577.88 + 95062.50 = 1329640.38"},
        {{{1, 0.01}, {1, 0.01}, {1, 0.01}}, 20, "0.03 + 0.01 = 0.04"},
        {{{4, 2.67}}, 2.5, "10.68 + 0.27 = 10.95"},
        // with the tax in the fee
        {{{1, 1000 / 1.19}}, 19, "840.34 + 159.66 = 1000.00"},
        {{{1, 999.99 / 1.077}}, 7.7, "928.50 + 71.49 = 999.99"},
        {{{1, 1000 / 1.19}, {1, 1000 / 1.19}}, 19, "1680.68 + 319.32 = 2000.00"},
        {{{1, 1000 / 1.19}, {1, 1000 / 1.19}}, 0, "1680.68 + 0.00 = 1680.68"}, // which the user has taken out
        {{{1, 333.33 / 1.08875}}, 8.875, "306.16 + 27.17 = 333.33"},
    };
    for (const auto &[lines, taxRate, wanted] : cases) {
        Invoice details{.taxRate = taxRate};
        for (const auto &[quantity, price] : lines)
            details.items << shared(InvoiceItem{.quantity = quantity, .unitPrice = price});
        const InvoiceSums sums = sumsOf(Invoice::fromDetails(details, DateTime()));
        EXPECT_EQ(fixedDecimals(sums.subtotal, 2) + " + " + fixedDecimals(sums.tax, 2) + " = " +
                      fixedDecimals(sums.total, 2),
                  wanted);
    }
}
