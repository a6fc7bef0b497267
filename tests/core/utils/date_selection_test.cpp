#include "core/utils/date_selection.h"

#include <gtest/gtest.h>

namespace {

QDate march(int day) { return {2026, 3, day}; }

TEST(DateSelection, clicksChooseByMode) {
    using enum CalendarSelection;
    struct Case {
        CalendarSelection mode;
        QList<int> clicks, chosen;
    };
    const QList<Case> cases{
        {day, {5, 9}, {9}},      {days, {9, 5, 7, 5}, {7, 9}}, {range, {9}, {9}},
        {range, {9, 5}, {5, 9}}, {range, {5, 5}, {5, 5}},      {range, {5, 9, 7}, {7}}, // a third click begins anew
    };
    for (const Case &each : cases) {
        QList<QDate> chosen, expected;
        for (const int click : each.clicks) chosen = selectionAfterClick(each.mode, chosen, march(click));
        for (const int date : each.chosen) expected << march(date);
        EXPECT_EQ(chosen, expected) << int(each.mode);
    }
    EXPECT_TRUE(isSelected(range, {march(5), march(9)}, march(7)));
    EXPECT_FALSE(isSelected(days, {march(5), march(9)}, march(7)));
}

} // namespace
