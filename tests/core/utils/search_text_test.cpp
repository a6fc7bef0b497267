#include "core/utils/search_text.h"

#include <gtest/gtest.h>

TEST(SearchText, IsFoundInAnyCaseAndWithoutAccents) {
    const std::tuple<const char *, const char *, bool> cases[] = {
        {"São Paulo", "sao", true},         {"Łódź", "LODZ", true},       {"Tromsø", "tromso", true},
        {"Cafe Zurich", "Zürich", true},    {"Köln", "koeln", false},     {"Hall", "", true},
        {"Gießen", "GIESSEN", true},        {"ISPARTA", "ısparta", true}, {"Đakovo", "dakovo", true},
        {"DİYARBAKIR", "diyarbakir", true},
    };
    for (const auto &[text, sought, isFound] : cases) EXPECT_EQ(holdsText(text, sought), isFound) << text;
}
