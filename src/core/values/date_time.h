#pragma once
// A time as stored files tell it. Without a zone it is what the clock on the wall shows, wherever that hangs: a show at
// 20:00 is at 20:00 after a flight, too. With "Z" or an offset it is a moment. What measures time uses an Instant.
#include "core/values/instant.h"

#include <QDateTime>
#include <QString>

#include <optional>

class DateTime {
public:
    DateTime() = default;                                      // 1 January 1970, UTC
    explicit DateTime(QDate date, QTime time = QTime(0, 0));   // on the wall
    explicit DateTime(Instant instant);                        // as the clock on the wall here shows it
    static DateTime now() { return DateTime(Instant::now()); } // whoever has a Clock asks that
    static DateTime utc(QDate date, QTime time = QTime(0, 0));
    static DateTime utc(Instant instant);

    // "2026-03-01", "20260301T2000", "2026-03-01 20:00:00.123456+02:00" ...; with a zone it becomes UTC.
    static std::optional<DateTime> parse(QStringView text);
    QString toIso() const; // 2026-03-01T20:00:00.000, "Z" behind when UTC

    QDate date() const; // as it is told: of a moment in UTC
    QTime time() const;
    DateTime addDays(qint64 days) const { return *this + std::chrono::hours(24 * days); }
    DateTime operator+(std::chrono::microseconds time) const;
    std::chrono::microseconds operator-(const DateTime &earlier) const; // on the clock on the wall

    DateTime toLocal() const; // as the clock on the wall here shows it
    Instant instant() const;  // when it shows that

    // By what the clock on the wall here shows. Of two that it shows alike, one comes first unless they are equal.
    bool isBefore(const DateTime &other) const { return compare(other) < 0; }
    bool isAfter(const DateTime &other) const { return compare(other) > 0; }
    bool operator==(const DateTime &) const = default; // the same time, told in the same way

private:
    std::strong_ordering compare(const DateTime &other) const;

    qint64 told = 0; // microseconds since that clock showed the beginning of 1970
    bool inUtc = true;
};
