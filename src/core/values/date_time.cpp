#include "core/values/date_time.h"

#include <QTimeZone>

#include <chrono>

namespace {

qint64 floorOfDivision(qint64 a, qint64 b) { return a / b - (a % b < 0 ? 1 : 0); }

constexpr qint64 dayLength = 86'400'000;
constexpr qint64 julianDayOfEpoch = 2'440'588;

// How far local time is ahead of UTC about that day, unless the clocks change then. The system takes microseconds to tell
// it and a tour holds thousands of dates, so each day is asked for once.
std::optional<qint64> steadyOffset(qint64 julianDay) {
    struct Known {
        qint64 julianDay = -1;
        std::optional<qint64> offset;
    };
    thread_local std::array<Known, 512> all;
    Known &known = all[size_t(julianDay) % all.size()];
    if (known.julianDay == julianDay) return known.offset;

    const qint64 midnight = (julianDay - julianDayOfEpoch) * dayLength;
    const auto offsetAt = [](qint64 moment) { return QDateTime::fromMSecsSinceEpoch(moment).offsetFromUtc() * 1000LL; };
    const qint64 offset = offsetAt(midnight);
    const bool steady = offset == offsetAt(midnight - dayLength) && offset == offsetAt(midnight + 2 * dayLength);
    known = {julianDay, steady ? std::optional(offset) : std::nullopt};
    return known.offset;
}

qint64 momentOf(QDate date, QTime time) {
    const auto offset = date.isValid() ? steadyOffset(date.toJulianDay()) : std::nullopt;
    if (!offset || !time.isValid()) return QDateTime(date, time).toMSecsSinceEpoch();
    return (date.toJulianDay() - julianDayOfEpoch) * dayLength + time.msecsSinceStartOfDay() - *offset;
}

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

DateTime::DateTime(QDate date, QTime time) : sinceEpoch(momentOf(date, time) * 1000), inUtc(false) {}

DateTime DateTime::now() {
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return fromMicroseconds(std::chrono::duration_cast<std::chrono::microseconds>(sinceEpoch).count());
}

DateTime DateTime::utc(QDate date, QTime time) {
    return fromMilliseconds(QDateTime(date, time, Qt::UTC).toMSecsSinceEpoch(), true);
}

DateTime DateTime::fromMicroseconds(qint64 sinceEpoch, bool utc) {
    DateTime moment;
    moment.sinceEpoch = sinceEpoch;
    moment.inUtc = utc;
    return moment;
}

qint64 DateTime::milliseconds() const { return floorOfDivision(sinceEpoch, 1000); }

DateTime::Told DateTime::told() const {
    const auto split = [](qint64 moment) {
        const qint64 day = floorOfDivision(moment, dayLength);
        return Told{day + julianDayOfEpoch, int(moment - day * dayLength)};
    };
    const Told asUtc = split(milliseconds());
    if (inUtc) return asUtc;
    if (const auto offset = steadyOffset(asUtc.julianDay)) return split(milliseconds() + *offset);
    const QDateTime local = toQDateTime();
    return {local.date().toJulianDay(), local.time().msecsSinceStartOfDay()};
}

QDateTime DateTime::toQDateTime() const {
    return QDateTime::fromMSecsSinceEpoch(milliseconds(), inUtc ? Qt::UTC : Qt::LocalTime);
}

DateTime DateTime::addDays(qint64 days) const {
    return fromMicroseconds(
        toQDateTime().addDays(days).toMSecsSinceEpoch() * 1000 + (sinceEpoch - milliseconds() * 1000), inUtc);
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
    if (in.atEnd()) return fromMicroseconds(DateTime(told, time).sinceEpoch + fraction, false);
    qint64 offset = 0;
    if (!in.skip('Z') && !in.skip('z')) {
        const bool west = in.skip('-');
        if (!west && !in.skip('+')) return {};
        const auto hours = in.number(2);
        int minutes = 0;
        if (!hours || !twoMore(minutes)) return {};
        offset = (*hours * 60 + minutes) * (west ? -60'000'000LL : 60'000'000LL);
    }
    if (!in.atEnd()) return {};
    return fromMicroseconds(utc(told, time).sinceEpoch + fraction - offset, true);
}

QString DateTime::toIso() const {
    const Told told = this->told();
    const auto day = QDate::fromJulianDay(told.julianDay);
    QString text = "yyyy-MM-ddTHH:mm:ss.zzz";
    if (day.year() < 0 || day.year() > 9999) {
        text = toQDateTime().toString(text);
    } else {
        const auto put = [letters = text.data()](int number, int begin, int end) {
            for (; end > begin; number /= 10) letters[--end] = QChar('0' + number % 10);
        };
        put(day.year(), 0, 4);
        put(day.month(), 5, 7);
        put(day.day(), 8, 10);
        put(told.milliseconds / 3'600'000, 11, 13);
        put(told.milliseconds / 60'000 % 60, 14, 16);
        put(told.milliseconds / 1000 % 60, 17, 19);
        put(told.milliseconds % 1000, 20, 23);
    }
    if (const qint64 rest = sinceEpoch - milliseconds() * 1000) text += QString::number(rest).rightJustified(3, '0');
    return inUtc ? text + 'Z' : text;
}

size_t qHash(const DateTime &moment, size_t seed) { return qHashMulti(seed, moment.microseconds(), moment.isUtc()); }
