#include "core/utils/typed_number.h"

#include "core/utils/number_format.h"

#include <QLocale>
#include <QRegularExpression>

std::optional<QString> plainNumber(const QString &text, NumberKind kind) {
    static const QRegularExpression plain("^\\d*[.,]?\\d*$"), thousands("^[1-9]\\d{0,2},\\d{3}$"),
        // Behind the first thousands come decimals after the other mark, or more thousands, maybe half typed.
        grouped("^\\d{1,3}([.,])\\d{3}(\\1\\d{3})*((?!\\1)[.,]\\d*|\\1\\d{0,3})$");
    QString number = text.trimmed();
    const bool isSum = kind == NumberKind::Sum;
    if (const auto groups = grouped.match(number); isSum && groups.hasMatch())
        number.remove(groups.captured(1));
    else if (isSum && thousands.match(number).hasMatch())
        number.remove(',');
    else if (!plain.match(number).hasMatch())
        return std::nullopt;
    return number.replace(',', '.');
}

std::optional<double> numberIn(const QString &text, NumberKind kind) {
    bool isNumber = false;
    const double number = plainNumber(text, kind).value_or(QString()).toDouble(&isNumber);
    return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

QString shownNumber(std::optional<double> number, const QString &typed, NumberKind kind) {
    if (numberIn(typed, kind) == number) return typed;
    if (!number) return {};
    return kind == NumberKind::Sum ? upToTwoDecimals(*number)
                                   : QString::number(*number, 'f', QLocale::FloatingPointShortest);
}
