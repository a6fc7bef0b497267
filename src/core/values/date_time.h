#pragma once
// A moment to the microsecond that knows whether it is told in local time or in UTC, as stored files tell it.
#include <QDateTime>
#include <QString>

#include <chrono>
#include <optional>

class DateTime {
public:
    DateTime() = default;                                    // 1 January 1970, UTC
    explicit DateTime(QDate date, QTime time = QTime(0, 0)); // local
    static DateTime now();                                   // local; whoever has a Clock asks that
    static DateTime utc(QDate date, QTime time = QTime(0, 0));
    static DateTime fromMicroseconds(qint64 sinceEpoch, bool utc = false);
    static DateTime fromMilliseconds(qint64 sinceEpoch, bool utc = false) {
        return fromMicroseconds(sinceEpoch * 1000, utc);
    }

    // "2026-03-01", "20260301T2000", "2026-03-01 20:00:00.123456+02:00" ...; with a zone it becomes UTC, without it is local.
    static std::optional<DateTime> parse(QStringView text);
    QString toIso() const; // 2026-03-01T20:00:00.000, "Z" behind when UTC

    qint64 microseconds() const { return sinceEpoch; }
    qint64 milliseconds() const;
    bool isUtc() const { return inUtc; }
    DateTime toLocal() const { return fromMicroseconds(sinceEpoch, false); }
    DateTime toUtc() const { return fromMicroseconds(sinceEpoch, true); }

    // As this moment is told: in local time, or in UTC.
    QDateTime toQDateTime() const;
    QDate date() const { return QDate::fromJulianDay(told().julianDay); }
    QTime time() const { return QTime::fromMSecsSinceStartOfDay(told().milliseconds); }
    DateTime addDays(qint64 days) const; // the same time of day, whatever the clocks do

    bool isBefore(const DateTime &other) const { return sinceEpoch < other.sinceEpoch; }
    bool isAfter(const DateTime &other) const { return sinceEpoch > other.sinceEpoch; }
    bool isSameMoment(const DateTime &other) const { return sinceEpoch == other.sinceEpoch; }
    DateTime operator+(std::chrono::microseconds time) const {
        return fromMicroseconds(sinceEpoch + time.count(), inUtc);
    }
    std::chrono::microseconds operator-(const DateTime &earlier) const {
        return std::chrono::microseconds(sinceEpoch - earlier.sinceEpoch);
    }
    bool operator==(const DateTime &) const = default; // the same moment, told in the same way

private:
    struct Told {
        qint64 julianDay;
        int milliseconds; // of that day
    };
    Told told() const;

    qint64 sinceEpoch = 0;
    bool inUtc = true;
};

size_t qHash(const DateTime &moment, size_t seed = 0);
