#include "core/utils/number_format.h"

#include <QLocale>

QString fixedDecimals(double number, int decimals) { return QString::number(number, 'f', decimals); }

QString upToTwoDecimals(double number) {
    QString text = fixedDecimals(number, 2);
    while (text.endsWith('0')) text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return text;
}

QString shortestDecimal(double number) {
    const QString text = QString::number(number, 'f', QLocale::FloatingPointShortest);
    return text.contains('.') ? text : text + ".0";
}

QString money(double amount) { return "$" + fixedDecimals(amount, 2); }

QString wholeMoney(double amount) {
    return "$" + QLocale(QLocale::English, QLocale::UnitedStates).toString(amount, 'f', 0);
}

double inCents(double amount) {
    const double withoutNoise = std::round(amount * 1e6) / 1e4;
    return std::round(withoutNoise) / 100;
}
