#include "core/values/json_parser.h"

#include <gtest/gtest.h>

TEST(Json, WritesWhatItRead) {
    for (const char *text :
         {R"({"b":1,"a":[3,3.0,-0.5,1e-7,9223372036854775807,null,true],"c":{"x":"ä\"\\\n\u0001/"}})", "[]", "{}",
          R"("")", "0.1", "100000000000000000000.0", "1e+21", "{\"\xEF\xBB\xBFkey\":\"\xEF\xBB\xBF\xEF\xBB\xBFtext\"}"})
        EXPECT_EQ(Json::parse(text).value().toUtf8(), text);
}

TEST(Json, LastOfTwoEqualKeysWinsAtTheFirstPlace) {
    EXPECT_EQ(Json::parse(R"({"a":1,"b":2,"a":3})")->toUtf8(), R"({"a":3,"b":2})");
}

TEST(Json, ReadsWhatTheFastParserRefusesAndKeepsTheRestAsItIs) {
    const std::pair<const char *, const char *> cases[] = {
        {R"({"z":3.0,"n":123456789012345678901234567890,"a":-9223372036854775808})",
         R"({"z":3.0,"n":1.2345678901234568e+29,"a":-9223372036854775808})"},
        {R"(["cut \ud83d","\ud83d\ude00","\ude00\"\\ud83d",-99999999999999999999])",
         R"(["cut �","😀","�\"\\ud83d",-100000000000000000000.0])"},
        {"\xEF\xBB\xBF[1]", "[1]"},
    };
    for (const auto &[text, written] : cases) EXPECT_EQ(Json::parse(text).value_or(Json()).toUtf8(), written);
    for (const char *text : {"[1e999]", "[\"\\ud83d", "[\"\\ud83d\\", "[1-2]", "[\"\\ud8\"]"})
        EXPECT_FALSE(Json::parse(text)) << text;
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
    map.set("250", -1);
    EXPECT_EQ((map.end() - 1)->value, -1);
    for (int i = 0; i < 500; i += 2) map.remove(QString::number(i));
    for (int i = 1; i < 500; i += 2) EXPECT_EQ(map[QString::number(i)].toInteger(), i);
    EXPECT_EQ(before[u"250"].toInteger(), 250);
}

TEST(Json, TakesWhatIsKnownFromThere) {
    const auto read = [](const QByteArray &text, const Json &like) { return *parseJson(text, 20, nullptr, like); };
    const Json known = read(R"({"a":[{"n":1,"t":"Zürich"},{"n":2},{"n":3},["x"]],"b":-0.5,"c":null,"d":{}})", {});
    const auto isShared = [&known](const Json &element) {
        const auto isIt = [&element](const Json &other) {
            return other.isMap() && other.map().begin() == element.map().begin();
        };
        return element.isMap() && std::ranges::any_of(known[u"a"].list(), isIt);
    };
    struct {
        const char *elements;
        QList<bool> shared;
    } const cases[]{
        {R"({"n":1,"t":"Zürich"},{"n":2},{"n":3},["x"])", {true, true, true, false}},
        {R"({"n":1,"t":"Zürich"},{"n":2.0},{"n":3},["x"])", {true, false, true, false}},
        {R"({"n":0},{"n":1,"t":"Zürich"},{"n":2},{"n":3},["x"])", {false, true, true, true, false}},
        {R"({"n":1,"t":"Zürich"},{"n":3},["x"])", {true, true, false}},
        {R"({"t":"Zürich","n":1},{"n":2,"o":2},{"n":"3"},["x","y"])", {false, false, false, false}},
        {R"({"n":1,"t":"ZÃ¼rich"},{"n":null},{})", {false, false, false}},
        {"", {}},
    };
    for (const auto &[elements, shared] : cases) {
        const QByteArray text = QByteArray(R"({"a":[)") + elements + R"(],"b":-0.5,"c":false,"d":[]})";
        const Json told = read(text, known);
        EXPECT_EQ(told.toUtf8(), text);
        QList<bool> areShared;
        for (const Json &element : told[u"a"].list()) areShared << isShared(element);
        EXPECT_EQ(areShared, shared) << elements;
    }
    EXPECT_EQ(read("[]", Json(JsonObject())), Json(Json::List()));
    EXPECT_EQ(read("{}", Json(Json::List())), Json(JsonObject()));
    EXPECT_EQ(read("[]", {}), Json(Json::List()));
}
