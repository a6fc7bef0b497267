#include "features/invoices/domain/typed_number.h"

#include "core/utils/number_format.h"

std::optional<double> numberIn(const QString &text) {
    bool isNumber = false;
    const double number = text.trimmed().toDouble(&isNumber);
    return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

QString shownNumber(std::optional<double> number, const QString &typed) {
    if (numberIn(typed) == number) return typed;
    return number ? upToTwoDecimals(*number) : QString();
}
