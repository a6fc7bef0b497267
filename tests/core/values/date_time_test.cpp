#include "core/values/date_time.h"

#include <gtest/gtest.h>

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

TEST(DateTime, KeepsTheTimeOfDayAcrossClockChanges) {
    for (const QDate day : {QDate(2026, 3, 7), QDate(2026, 3, 28), QDate(2026, 10, 24), QDate(2026, 10, 31)}) {
        const DateTime next = DateTime(day, QTime(9, 0)).addDays(1);
        EXPECT_EQ(next.date(), day.addDays(1));
        EXPECT_EQ(next.time(), QTime(9, 0));
    }
}

TEST(DateTime, LocalAndUtcAreTwoThings) {
    const DateTime local(QDate(2026, 7, 1), QTime(12, 0));
    EXPECT_NE(local, local.toUtc());
    EXPECT_TRUE(local.isSameMoment(local.toUtc()));
    EXPECT_EQ(local.toUtc().toLocal(), local);
}

TEST(DateTime, TellsEveryHourOfAYearAsTheSystemDoes) {
    const QDateTime begin(QDate(2026, 1, 1), QTime(0, 30));
    for (int hour = 0; hour < 366 * 24; ++hour) {
        const QDateTime expected = begin.addSecs(hour * 3600);
        const auto moment = DateTime::fromMilliseconds(expected.toMSecsSinceEpoch());
        ASSERT_EQ(moment.date(), expected.date()) << hour;
        ASSERT_EQ(moment.time(), expected.time()) << hour;
        ASSERT_EQ(moment.toIso(), expected.toString("yyyy-MM-ddTHH:mm:ss.zzz"));
        ASSERT_EQ(DateTime(expected.date(), expected.time()).milliseconds(),
                  QDateTime(expected.date(), expected.time()).toMSecsSinceEpoch());
    }
}
