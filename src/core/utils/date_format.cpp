#include "core/utils/date_format.h"

#include <QLocale>

namespace {

QString padded(int number, qsizetype digits) { return QString::number(number).rightJustified(digits, '0'); }

QLocale::FormatType nameFormat(qsizetype length) { return length > 3 ? QLocale::LongFormat : QLocale::ShortFormat; }

QString field(QChar letter, qsizetype length, QDate date, QTime time) {
    switch (letter.unicode()) {
    case 'y':
        return length == 2 ? padded(date.year() % 100, 2) : padded(date.year(), length);
    case 'M':
        return length < 3 ? padded(date.month(), length) : QLocale::c().monthName(date.month(), nameFormat(length));
    case 'd':
        return padded(date.day(), length);
    case 'E':
        return QLocale::c().dayName(date.dayOfWeek(), nameFormat(length));
    case 'H':
        return padded(time.hour(), length);
    case 'h':
        return padded((time.hour() + 11) % 12 + 1, length);
    case 'm':
        return padded(time.minute(), length);
    case 's':
        return padded(time.second(), length);
    case 'a':
        return time.hour() < 12 ? "AM" : "PM";
    default:
        return QString(length, letter);
    }
}

} // namespace

DateFormat::DateFormat(const QString &pattern) {
    if (!pattern.isEmpty()) this->pattern = pattern;
}

QString DateFormat::operator()(const DateTime &moment) const {
    const QDate date = moment.date();
    const QTime time = moment.time();
    QString text;
    bool quoted = false;
    for (qsizetype i = 0, end = 0; i < pattern.size(); i = end) {
        const QChar letter = pattern[i];
        for (end = i + 1; end < pattern.size() && pattern[end] == letter;) ++end;
        if (letter == '\'') {
            text += QString((end - i) / 2, letter); // '' is an apostrophe, inside quotes and outside
            if ((end - i) % 2) quoted = !quoted;
        } else {
            text += quoted ? QString(end - i, letter) : field(letter, end - i, date, time);
        }
    }
    return text;
}
