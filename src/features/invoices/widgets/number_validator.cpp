#include "features/invoices/widgets/number_validator.h"

namespace {

constexpr int mostDigits = 12; // before the decimals

bool goesAlong(QChar sign) {
    return sign.isSpace() || sign.category() == QChar::Symbol_Currency || sign == '%' || sign == '\'';
}

} // namespace

NumberValidator::NumberValidator(NumberKind kind, QObject *parent, int mostDecimals)
    : QValidator(parent), kind(kind), mostDecimals(mostDecimals) {}

QValidator::State NumberValidator::validate(QString &text, int &cursor) const {
    const QString before = text.left(cursor);
    cursor -= int(std::ranges::count_if(before, &goesAlong));
    text.removeIf(&goesAlong);
    const auto number = plainNumber(text, kind);
    if (!number) return Invalid;
    const auto point = number->indexOf('.');
    const auto whole = point < 0 ? number->size() : point;
    return whole <= mostDigits && number->size() - whole - 1 <= mostDecimals ? Acceptable : Invalid;
}
