#include "core/values/date_time.h"

#include <QTimeZone>

#include <ctime>

namespace {

constexpr qint64 dayLength = 86'400'000'000, julianDayOfEpoch = 2'440'588; // in microseconds

qint64 positiveRest(qint64 a, qint64 b) { return (a % b + b) % b; }

// Reads a text from left to right, a fixed number of digits at a time.
class Digits {
public:
    explicit Digits(QStringView text) : rest(text) {}
    bool atEnd() const { return rest.isEmpty(); }
    bool skip(char16_t c) {
        if (rest.isEmpty() || rest.front() != QChar(c)) return false;
        rest = rest.mid(1);
        return true;
    }
    bool digitNext() const { return !rest.isEmpty() && rest.front() >= u'0' && rest.front() <= u'9'; }
    std::optional<int> number(int count) {
        int value = 0;
        for (int i = 0; i < count; ++i) {
            if (!digitNext()) return {};
            value = value * 10 + (rest.front().unicode() - u'0');
            rest = rest.mid(1);
        }
        return value;
    }

private:
    QStringView rest;
};

} // namespace

DateTime::DateTime(QDate date, QTime time) : inUtc(false) {
    if (date.isValid())
        told = (date.toJulianDay() - julianDayOfEpoch) * dayLength + time.msecsSinceStartOfDay() * 1000LL;
}

DateTime::DateTime(Instant instant) : DateTime(utc(instant).toLocal()) {}

DateTime DateTime::utc(QDate date, QTime time) {
    DateTime moment(date, time);
    moment.inUtc = true;
    return moment;
}

DateTime DateTime::utc(Instant instant) { return DateTime() + (instant - Instant()); }

QDate DateTime::date() const {
    return QDate::fromJulianDay((told - positiveRest(told, dayLength)) / dayLength + julianDayOfEpoch);
}

QTime DateTime::time() const { return QTime::fromMSecsSinceStartOfDay(int(positiveRest(told, dayLength) / 1000)); }

DateTime DateTime::operator+(std::chrono::microseconds time) const {
    DateTime later = *this;
    later.told += time.count();
    return later;
}

std::chrono::microseconds DateTime::operator-(const DateTime &earlier) const {
    return std::chrono::microseconds(toLocal().told - earlier.toLocal().told);
}

// In the zone that the C library knows. It looks whether that has changed when somebody asks a Clock for the time, and not
// each time, for that costs more than all the rest.
DateTime DateTime::toLocal() const {
    if (!inUtc) return *this;
    const std::time_t seconds = (told - positiveRest(told, 1'000'000)) / 1'000'000;
    std::tm here{};
    localtime_r(&seconds, &here);
    DateTime local = *this + std::chrono::seconds(here.tm_gmtoff);
    local.inUtc = false;
    return local;
}

Instant DateTime::instant() const {
    if (inUtc) return Instant::fromMicroseconds(told);
    return Instant::fromMilliseconds(QDateTime(date(), time()).toMSecsSinceEpoch()) +
           std::chrono::microseconds(positiveRest(told, 1000));
}

std::strong_ordering DateTime::compare(const DateTime &other) const {
    const auto place = [](const DateTime &time) { return std::tuple(time.toLocal().told, time.inUtc, time.told); };
    return place(*this) <=> place(other);
}

std::optional<DateTime> DateTime::parse(QStringView text) {
    Digits in(text);
    const auto year = in.number(4);
    in.skip('-');
    const auto month = in.number(2);
    in.skip('-');
    const auto day = in.number(2);
    if (!year || !month || !day) return {};
    const QDate date(*year, *month, *day);
    if (!date.isValid()) return {};
    if (in.atEnd()) return DateTime(date);
    if (!in.skip('T') && !in.skip(' ')) return {};

    const auto hour = in.number(2);
    if (!hour) return {};
    int minute = 0, second = 0, fraction = 0;
    const auto twoMore = [&in](int &value) {
        if (!in.skip(':') && !in.digitNext()) return true;
        const auto read = in.number(2);
        value = read.value_or(0);
        return read.has_value();
    };
    if (!twoMore(minute) || !twoMore(second)) return {};
    if (in.skip('.') || in.skip(',')) {
        if (!in.digitNext()) return {};
        for (int unit = 100'000; in.digitNext(); unit /= 10) fraction += *in.number(1) * unit;
    }
    const bool midnightAtEnd = *hour == 24 && minute == 0 && second == 0 && fraction == 0;
    const QTime time(midnightAtEnd ? 0 : *hour, minute, second);
    if (!time.isValid()) return {};
    const QDate told = midnightAtEnd ? date.addDays(1) : date;

    in.skip(' ');
    if (in.atEnd()) return DateTime(told, time) + std::chrono::microseconds(fraction);
    std::chrono::minutes offset(0);
    if (!in.skip('Z') && !in.skip('z')) {
        const bool west = in.skip('-');
        if (!west && !in.skip('+')) return {};
        const auto hours = in.number(2);
        int minutes = 0;
        if (!hours || !twoMore(minutes)) return {};
        offset = std::chrono::minutes((*hours * 60 + minutes) * (west ? -1 : 1));
    }
    if (!in.atEnd()) return {};
    return utc(told, time) + std::chrono::microseconds(fraction) + -offset;
}

QString DateTime::toIso() const {
    const QDate day = date();
    const int ofDay = time().msecsSinceStartOfDay();
    QString text = "yyyy-MM-ddTHH:mm:ss.zzz";
    if (day.year() < 0 || day.year() > 9999) {
        text = QDateTime(day, time(), QTimeZone::utc()).toString(text);
    } else {
        const auto put = [letters = text.data()](int number, int begin, int end) {
            for (; end > begin; number /= 10) letters[--end] = QChar('0' + number % 10);
        };
        put(day.year(), 0, 4);
        put(day.month(), 5, 7);
        put(day.day(), 8, 10);
        put(ofDay / 3'600'000, 11, 13);
        put(ofDay / 60'000 % 60, 14, 16);
        put(ofDay / 1000 % 60, 17, 19);
        put(ofDay % 1000, 20, 23);
    }
    if (const qint64 rest = positiveRest(told, 1000)) text += QString::number(rest).rightJustified(3, '0');
    return inUtc ? text + 'Z' : text;
}
