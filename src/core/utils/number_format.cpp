#include "core/utils/number_format.h"

#include <QLocale>

QString fixedDecimals(double number, int decimals) { return QString::number(number, 'f', decimals); }

QString upToTwoDecimals(double number) {
    QString text = fixedDecimals(number, 2);
    while (text.endsWith('0')) text.chop(1);
    if (text.endsWith('.')) text.chop(1);
    return text;
}

QString money(double amount) { return "$" + fixedDecimals(amount, 2); }

QString wholeMoney(double amount) {
    return "$" + QLocale(QLocale::English, QLocale::UnitedStates).toString(amount, 'f', 0);
}
