#include "features/tours/domain/invoice_sums.h"

#include "core/utils/number_format.h"
#include "features/tours/domain/invoice.h"

InvoiceSums sumsOf(const Invoice &invoice) {
    InvoiceSums sums{.total = inCents(invoice.totalAmount)};
    for (const auto &item : invoice.items) {
        sums.lines << inCents(double(item->quantity) * item->unitPrice.value_or(0));
        sums.subtotal += sums.lines.last();
    }
    const double tax = sums.subtotal * invoice.taxRate.value_or(0) / 100, rest = sums.total - sums.subtotal;
    const double roundedOff = 0.01 * double(sums.lines.size() + 1);
    sums.tax = inCents(std::abs(rest - tax) <= roundedOff ? rest : tax); // a total may say something else altogether
    return sums;
}
