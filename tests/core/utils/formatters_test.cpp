#include "core/utils/formatters.h"
#include "core/utils/number_format.h"

#include <gtest/gtest.h>

namespace {

TEST(DateFormat, WritesEnglishWhateverTheLocale) {
    const QLocale before;
    QLocale::setDefault(QLocale(QLocale::German));
    const DateTime evening(QDate(2025, 9, 3), QTime(20, 5, 9));
    const std::pair<const char *, const char *> cases[] = {
        {"", "Sep 3, 2025"},           {"MMMM d, yyyy", "September 3, 2025"},
        {"dd/MM/yyyy", "03/09/2025"},  {"yyyy-MM-dd", "2025-09-03"},
        {"d MMM yy", "3 Sep 25"},      {"EEE, MMM d, h:mm a", "Wed, Sep 3, 8:05 PM"},
        {"EEEE", "Wednesday"},         {"yyyyMMdd_HHmmss", "20250903_200509"},
        {"h 'o''clock'", "8 o'clock"},
    };
    for (const auto &[pattern, text] : cases) EXPECT_EQ(DateFormat(pattern)(evening), text) << pattern;
    QLocale::setDefault(before);
}

TEST(DateFormat, CountsTwelveHours) {
    const DateFormat format = DateFormat("MMM d").withTime();
    EXPECT_EQ(format(DateTime(QDate(2025, 1, 1), QTime(0, 0))), "Jan 1, 12:00 AM");
    EXPECT_EQ(format(DateTime(QDate(2025, 1, 1), QTime(11, 59))), "Jan 1, 11:59 AM");
    EXPECT_EQ(format(DateTime(QDate(2025, 1, 1), QTime(12, 0))), "Jan 1, 12:00 PM");
}

TEST(Formatters, LabelTheDatesOfATour) {
    const DateTime june(QDate(2025, 6, 30)), august(QDate(2025, 8, 1)), lateAugust(QDate(2025, 8, 31));
    const DateFormat months("MMM yyyy");
    EXPECT_EQ(formatTourDateRange(june, august, months), "Jun 2025 - Aug 2025");
    EXPECT_EQ(formatTourDateRange(august, lateAugust, months), "Aug 2025");
    EXPECT_EQ(formatTourDateRange(june, {}, months), "Jun 2025 onwards");
    EXPECT_EQ(formatTourDateRange({}, june, months), "... to Jun 2025");
    EXPECT_EQ(formatTourDateRange({}, {}, months), "Date not set");
}

TEST(Formatters, CountThings) {
    EXPECT_EQ(counted(1, "venue"), "1 venue");
    EXPECT_EQ(counted(0, "venue"), "0 venues");
    EXPECT_EQ(counted(1, "city", "cities"), "1 city");
    EXPECT_EQ(counted(2, "city", "cities"), "2 cities");
}

TEST(NumberFormat, WritesMoney) {
    EXPECT_EQ(money(1234.5), "$1234.50");
    EXPECT_EQ(money(0.125), "$0.13");
    EXPECT_EQ(wholeMoney(1234567.5), "$1,234,568");
    EXPECT_EQ(wholeMoney(412.5), "$413");
}

TEST(NumberFormat, LeavesOutZerosAtTheEnd) {
    const std::pair<double, const char *> cases[] = {{12, "12"},   {100, "100"},   {0, "0"},
                                                     {1.5, "1.5"}, {1.25, "1.25"}, {1.999, "2"}};
    for (const auto &[number, text] : cases) EXPECT_EQ(upToTwoDecimals(number), text);
}

} // namespace
