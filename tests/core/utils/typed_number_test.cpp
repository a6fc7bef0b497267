#include "core/utils/typed_number.h"

#include <gtest/gtest.h>

TEST(TypedNumber, StaysAsItIsTyped) {
    const std::tuple<std::optional<double>, const char *, const char *> cases[] = {
        {12, "12.", "12."}, {0.1, "0.10", "0.10"}, {12.5, "12", "12.5"}, {2500 / 3., "833.33", "833.33"},
        {19, "", "19"},     {{}, "12", ""},        {{}, ".", "."},       {0, "", "0"},
    };
    for (const auto &[number, typed, shown] : cases) EXPECT_EQ(shownNumber(number, typed), shown) << typed;
    EXPECT_EQ(shownNumber(8.875, "", NumberKind::Rate), "8.875");
    EXPECT_EQ(shownNumber(19, "", NumberKind::Rate), "19");
    for (const char *none : {"", ".", "nan", "inf", "-5", "12,50,", "1,25.5"}) EXPECT_FALSE(numberIn(none)) << none;
}

TEST(TypedNumber, IsWrittenAsAnywhere) {
    const std::tuple<const char *, double, double> cases[] = {
        // typed, as a sum, as a rate
        {"12,5", 12.5, 12.5},    {"1250,50", 1250.5, 1250.5}, {"0,125", 0.125, 0.125},
        {"8,875", 8875, 8.875},  {"8.875", 8.875, 8.875},     {"1,250.50", 1250.5, 0},
        {"1.250,50", 1250.5, 0}, {"1,250,000", 1250000, 0},   {"1.250.000", 1250000, 0},
    };
    for (const auto &[typed, sum, rate] : cases) {
        EXPECT_EQ(numberIn(typed), sum) << typed;
        EXPECT_EQ(numberIn(typed, NumberKind::Rate).value_or(0), rate) << typed;
    }
}
