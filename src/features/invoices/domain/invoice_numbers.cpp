#include "features/invoices/domain/invoice_numbers.h"

#include "features/tours/domain/invoice.h"

#include <QRegularExpression>

namespace {

struct CountedNumber {
    QString head, digits, year;
    std::optional<qint64> count; // none without digits, or with too many of them
};

// In "17/2026" the year isn't counted on, in "2026-2031" it stands in front.
CountedNumber counted(const QString &number) {
    static const QRegularExpression parts("^(.*?)(?<!\\d)(?!20\\d\\d[-/. ])(\\d+)([-/. ]20\\d\\d)?$");
    const auto match = parts.match(number);
    CountedNumber found{match.captured(1), match.captured(2), match.captured(3), {}};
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
    std::pair<qint64, qint64> highestRank; // "1/2027" comes after "17/2026"
    for (const auto &invoice : invoices) {
        const CountedNumber known = counted(invoice->invoiceNumber);
        if (!known.count) continue;
        const std::pair rank(known.year.isEmpty() ? *known.count : known.year.right(4).toLongLong(), *known.count);
        if (highest && rank < highestRank) continue;
        if (highest && rank == highestRank && !invoice->timestamp.isAfter(highest->timestamp)) continue;
        highest = invoice;
        highestRank = rank;
    }
    return highest ? incrementedNumber(highest->invoiceNumber, 1) : "INV-" + QString::number(first + invoices.size());
}

QString incrementedNumber(const QString &number, qint64 steps) {
    if (steps == 0) return number;
    const CountedNumber known = counted(number.trimmed());
    if (!known.count) return number.trimmed() + '_' + QString::number(steps);
    return known.head + QString::number(*known.count + steps).rightJustified(known.digits.size(), '0') + known.year;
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
