#include "core/values/json.h"

#include <gtest/gtest.h>

TEST(Json, WritesWhatItRead) {
    for (const char *text : {R"({"b":1,"a":[3,3.0,-0.5,1e-7,9223372036854775807,null,true],"c":{"x":"ä\"\\\n\u0001/"}})", "[]", "{}", R"("")", "0.1", "100000000000000000000.0", "1e+21"})
        EXPECT_EQ(Json::parse(text).value().toUtf8(), text);
}

TEST(Json, LastOfTwoEqualKeysWinsAtTheFirstPlace) {
    EXPECT_EQ(Json::parse(R"({"a":1,"b":2,"a":3})")->toUtf8(), R"({"a":3,"b":2})");
}

TEST(Json, ReadsWhatTheFastParserRefuses) {
    EXPECT_EQ((*Json::parse(R"({"n":123456789012345678901234567890})"))[u"n"].toReal(), 123456789012345678901234567890.0);
    EXPECT_EQ((*Json::parse(R"({"half":"\ud83d","x":1})"))[u"x"].toInteger(), 1);
}

TEST(Json, TellsWhyATextIsNoJson) {
    QString error;
    for (const char *text : {"", "{", "{\"a\":1", "[1,]", "nul", "{}x"}) {
        error.clear();
        EXPECT_FALSE(Json::parse(text, &error)) << text;
        EXPECT_FALSE(error.isEmpty()) << text;
    }
}

TEST(Json, FindsAndRemovesInLargeMaps) {
    JsonObject map;
    for (int i = 0; i < 500; ++i) map.set(QString::number(i), i);
    const JsonObject before = map;
    EXPECT_TRUE(map.remove(u"250"));
    EXPECT_FALSE(map.contains(u"250"));
    EXPECT_EQ(map[u"251"].toInteger(), 251);
    EXPECT_EQ(before[u"250"].toInteger(), 250);
}
