#include "features/invoices/domain/typed_number.h"

#include <gtest/gtest.h>

TEST(TypedNumber, StaysAsItIsTyped) {
    const std::tuple<std::optional<double>, const char *, const char *> cases[] = {
        {12, "12.", "12."}, {0.1, "0.10", "0.10"}, {12.5, "12", "12.5"}, {2500 / 3., "833.33", "833.33"},
        {19, "", "19"},     {{}, "12", ""},        {{}, ".", "."},       {0, "", "0"},
    };
    for (const auto &[number, typed, shown] : cases) EXPECT_EQ(shownNumber(number, typed), shown) << typed;
    for (const char *none : {"", ".", "nan", "inf", "12,5", "-"}) EXPECT_FALSE(numberIn(none)) << none;
}
