#include "core/values/date_time.h"

#include "support/time_zone.h"

#include <gtest/gtest.h>

namespace {

TEST(DateTime, ReadsIsoTextAndWritesItInOneForm) {
    const std::pair<const char *, const char *> cases[] = {
        {"2026-03-01", "2026-03-01T00:00:00.000"},
        {"20260301T2015", "2026-03-01T20:15:00.000"},
        {"2026-03-01 20:15:09", "2026-03-01T20:15:09.000"},
        {"2026-03-01T20:15:09.1234567", "2026-03-01T20:15:09.123456"},
        {"2026-03-01T20:15:09.5Z", "2026-03-01T20:15:09.500Z"},
        {"2026-03-01T20:15:09+02:00", "2026-03-01T18:15:09.000Z"},
        {"2026-03-01T20:15-0530", "2026-03-02T01:45:00.000Z"},
        {"2026-03-01T24:00", "2026-03-02T00:00:00.000"},
        {"1969-12-31T23:59:59.999999Z", "1969-12-31T23:59:59.999999Z"},
    };
    for (const auto &[text, iso] : cases)
        EXPECT_EQ(DateTime::parse(QString(text)).value_or(DateTime()).toIso(), iso) << text;
}

TEST(DateTime, RefusesWhatIsNoDate) {
    for (const char *text : {"", "tomorrow", "2026-13-01", "2026-02-30", "2026-03-01T", "2026-03-01T25:00",
                             "2026-03-01\n", "2026-03-01T20:15Zx"})
        EXPECT_FALSE(DateTime::parse(QString(text))) << text;
}

// Both nights in which Europe's clocks change: 02:30 is not there, or twice.
const QList<QDate> changes{QDate(2026, 3, 29), QDate(2026, 10, 25)};

TEST(DateTime, ShowsTheSameOnTheWallInEveryZone) {
    TimeZone zone("Europe/Berlin");
    for (const QDate day : changes) {
        const DateTime show(day, QTime(2, 30));
        const QString text = show.toIso();
        for (const char *place : {"Europe/Berlin", "America/New_York", "Pacific/Auckland", "Asia/Kolkata"}) {
            zone.change(place);
            EXPECT_EQ(text, day.toString(Qt::ISODate) + "T02:30:00.000");
            EXPECT_EQ(show.toIso(), text) << place;
            EXPECT_EQ(DateTime::parse(text), show) << place;
            EXPECT_EQ(show.toLocal(), show) << place;
            EXPECT_EQ(show.addDays(1).toIso(), day.addDays(1).toString(Qt::ISODate) + "T02:30:00.000") << place;
        }
    }
}

TEST(DateTime, AMomentIsShownByTheClockThatHangsHere) {
    const DateTime moment = DateTime::parse(u"2026-07-01T20:15:00.000250+02:00").value();
    TimeZone zone("Europe/Berlin");
    EXPECT_EQ(moment.toLocal().toIso(), "2026-07-01T20:15:00.000250");
    zone.change("Asia/Tokyo");
    EXPECT_EQ(moment.toLocal().toIso(), "2026-07-02T03:15:00.000250");
    EXPECT_EQ(moment.toIso(), "2026-07-01T18:15:00.000250Z");
    EXPECT_EQ(DateTime::utc(moment.instant()), moment);
    EXPECT_EQ(moment.toLocal().instant(), moment.instant());
    EXPECT_EQ(DateTime(moment.instant()), moment.toLocal());
}

// Else a sorted list may end in a crash.
TEST(DateTime, AllTimesHaveOneOrder) {
    const TimeZone zone("Europe/Berlin");
    for (const QDate day : changes) {
        QList<DateTime> times;
        for (int minutes = 0; minutes < 6 * 60; minutes += 15)
            for (const DateTime &midnight : {DateTime(day), DateTime::utc(day)})
                times << midnight + std::chrono::minutes(minutes) << midnight.addDays(minutes % 60 - 30);
        std::ranges::sort(times, [](const DateTime &a, const DateTime &b) { return a.isBefore(b); });
        for (qsizetype i = 0; i < times.size(); ++i)
            for (qsizetype j = 0; j < times.size(); ++j) {
                const bool isSame = times[i] == times[j];
                ASSERT_EQ(times[i].isBefore(times[j]), i < j && !isSame) << times[i].toIso() << times[j].toIso();
                ASSERT_EQ(times[i].isAfter(times[j]), i > j && !isSame) << times[i].toIso() << times[j].toIso();
            }
    }
}

TEST(DateTime, AMomentStandsAmongOtherTimesWhereTheClockHereShowsIt) {
    const DateTime onWall(QDate(2026, 7, 1), QTime(20, 0)), moment = DateTime::utc(QDate(2026, 7, 1), QTime(19, 0));
    TimeZone zone("Europe/Berlin"); // 21:00
    EXPECT_TRUE(onWall.isBefore(moment));
    zone.change("America/New_York"); // 15:00
    EXPECT_TRUE(moment.isBefore(onWall));
}

} // namespace
