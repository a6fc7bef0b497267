#include "features/tours/domain/same_content.h"

#include <gtest/gtest.h>

TEST(SameContent, WhatPhpHandsOnOtherwiseIsTheSame) {
    const struct {
        const char *a, *b;
        bool isSame;
    } cases[] = {
        {R"({"fee": 1350.0, "rooms": {}})", R"({"rooms": [], "fee": 1350})", true},
        {R"([{"fee": 1e3}, {}])", R"([{"fee": 1000}, []])", true},
        {R"({"bus": null, "rooms": {}})", R"({"rooms": []})", true},
        {R"({"fee": 1350.5})", R"({"fee": 1350})", false},
        {R"({"fee": "1350"})", R"({"fee": 1350})", false},
        {R"({"rooms": {"a": 1}})", R"({"rooms": []})", false},
    };
    for (const auto &[a, b, isSame] : cases) {
        const Json one = *Json::parse(a), other = *Json::parse(b);
        EXPECT_EQ(sameContent(one, other), isSame) << a;
        EXPECT_EQ(sameContent(other, one), isSame) << a;
        EXPECT_EQ(contentOf(one) == contentOf(other), isSame) << a;
    }
}
