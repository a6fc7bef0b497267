#include "features/invoices/domain/invoice_numbers.h"

#include "features/tours/domain/invoice.h"

namespace {

struct CountedNumber {
    QString head, digits;
    std::optional<qint64> count; // none without digits, or with too many of them
};

CountedNumber counted(const QString &number) {
    qsizetype start = number.size();
    while (start > 0 && number[start - 1] >= '0' && number[start - 1] <= '9') --start;
    CountedNumber found{number.left(start), number.mid(start), {}};
    bool isNumber = false;
    const qint64 count = found.digits.toLongLong(&isNumber);
    if (isNumber && count < std::numeric_limits<qint64>::max() / 2) found.count = count;
    return found;
}

QString loose(const QString &number) { return number.trimmed().toCaseFolded(); }

} // namespace

QString nextInvoiceNumber(const Records<Invoice> &invoices) {
    constexpr int first = 100;
    Shared<Invoice> highest;
    qint64 highestCount = 0;
    for (const auto &invoice : invoices) {
        const auto count = counted(invoice->invoiceNumber).count;
        if (!count || (highest && *count < highestCount)) continue;
        if (highest && *count == highestCount && !invoice->timestamp.isAfter(highest->timestamp)) continue;
        highest = invoice;
        highestCount = *count;
    }
    return highest ? incrementedNumber(highest->invoiceNumber, 1) : "INV-" + QString::number(first + invoices.size());
}

QString incrementedNumber(const QString &number, qint64 steps) {
    if (steps == 0) return number;
    const CountedNumber known = counted(number.trimmed());
    if (!known.count) return number.trimmed() + '_' + QString::number(steps);
    return known.head + QString::number(*known.count + steps).rightJustified(known.digits.size(), '0');
}

FreeNumbers::FreeNumbers(const Records<Invoice> &invoices) {
    for (const auto &invoice : invoices) used << loose(invoice->invoiceNumber);
}

bool FreeNumbers::take(const QString &number) {
    if (used.contains(loose(number))) return false;
    used << loose(number);
    return true;
}

QString FreeNumbers::takeFrom(const QString &base) {
    for (qint64 steps = 0;; ++steps)
        if (const QString number = incrementedNumber(base, steps); take(number)) return number;
}
