#include "core/utils/typed_number.h"

#include <gtest/gtest.h>

TEST(TypedNumber, ASumIsReadAsItIsWrittenAnywhere) {
    const std::pair<const char *, double> cases[] = {
        {"12.", 12},
        {".5", 0.5},
        {"12,5", 12.5},
        {"1250,50", 1250.5},
        {"1,250", 1250},
        {"1,250.50", 1250.5},
        {"1.250,50", 1250.5},
        {"1,250,000", 1250000},
        {"1.250.000", 1250000},
        {"1 250,50", 1250.5}, // with a narrow blank that doesn't break
        {"CHF 1'250.50", 1250.5},
        {"SFr. 1’250.–", 1250},
        {"1250,-", 1250},
        {"1.250,- €", 1250},
        {"1250 EUR", 1250},
        {"$1,250.00 USD", 1250},
        {"$.50", 0.5},
        {"R$ 1.250,50", 1250.5},
        {"1250 kr.", 1250},
        {"١٢٥٠٫٥", 1250.5},
        {"\u200f١٬٢٥٠ د.إ.", 1250},
        {"１２５０", 1250},
        {"१२५०", 1250},
    };
    for (const auto &[typed, sum] : cases) EXPECT_EQ(numberIn(typed), sum) << typed;
    EXPECT_EQ(readNumber("CHF 1'250.50", NumberKind::Sum).text, "1250.50");
}

TEST(TypedNumber, WhatMayBeTwoSumsOrNoneIsTold) {
    const std::pair<const char *, const char *> cases[] = {
        {"1.250", "Write 1250 or 1.25"},
        {"12.500 €", "Write 12500 or 12.50"},
        {"-300", "Must be > 0"},
        {"€ −300", "Must be > 0"},
        {"", ""},
        {" ", ""},
    };
    for (const auto &[typed, problem] : cases) EXPECT_EQ(readNumber(typed, NumberKind::Sum).problem, problem) << typed;
    for (const char *none : {".", "nan", "inf", "1e9", "5k", "5 Mio", "20%", "12,50,", "1,25.5", "12 50", "0.125",
                             "(300)", "100-300", "2 x 500", "10²", "1234567890123"}) {
        EXPECT_FALSE(numberIn(none)) << none;
        EXPECT_EQ(readNumber(none, NumberKind::Sum).problem, "Write a sum such as 1250.50") << none;
    }
}

TEST(TypedNumber, ARateHasAllItsDecimals) {
    const std::pair<const char *, double> cases[] = {
        {"8,875", 8.875}, {"8.875", 8.875}, {"19 %", 19}, {"٧٫٥٪", 7.5}, {"0", 0}};
    for (const auto &[typed, rate] : cases) EXPECT_EQ(numberIn(typed, NumberKind::Rate), rate) << typed;
    for (const char *none : {"%", "1,250.50", "19 EUR", "7-19"}) EXPECT_FALSE(numberIn(none, NumberKind::Rate)) << none;
}

TEST(TypedNumber, WhatIsCountedIsWhole) {
    EXPECT_EQ(numberIn(" ١٢ ", NumberKind::Count), 12);
    for (const char *none : {"12 people", "12.5", "1,250", "$12"})
        EXPECT_EQ(readNumber(none, NumberKind::Count).problem, "Write a number such as 12") << none;
}

TEST(TypedNumber, DigitsOfAllScriptsAreDigits) { EXPECT_EQ(withLatinDigits("۱۹:۳۰ 𝟗 ² ab"), "19:30 9 ² ab"); }
