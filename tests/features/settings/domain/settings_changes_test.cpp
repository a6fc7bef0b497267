#include "features/settings/domain/settings_changes.h"

#include <gtest/gtest.h>

namespace {

JsonObject map(const char *json) { return Json::parse(json).value().map(); }

SettingsChanges between(const char *was, const char *is) {
    SettingsChanges changes;
    const JsonObject before = map(was);
    for (const auto &[key, value] : map(is)) changes.add(key, before[key], value);
    return changes;
}

TEST(SettingsChangesTest, ComeOnTopOfWhatOthersChanged) {
    const struct {
        const char *name, *was, *is, *elsewhere, *together;
    } cases[] = {
        {"one setting each", R"({"dateFormat":"a"})", R"({"dateFormat":"b"})", R"({"themeMode":"light"})",
         R"({"themeMode":"light","dateFormat":"b"})"},
        {"the same setting", R"({"dateFormat":"a"})", R"({"dateFormat":"b"})", R"({"dateFormat":"c"})",
         R"({"dateFormat":"b"})"},
        {"chosen once more as it was", R"({"themeMode":"dark"})", R"({"themeMode":"dark"})", R"({"themeMode":"light"})",
         R"({"themeMode":"dark"})"},
        {"a setting taken back", R"({"emailProvider":"Gmail"})", R"({"emailProvider":null})",
         R"({"emailProvider":"Gmail"})", R"({"emailProvider":null})"},
        {"an artist each", R"({"artists":[{"id":"1"}]})", R"({"artists":[{"id":"1"},{"id":"2"}]})",
         R"({"artists":[{"id":"3"},{"id":"1"}]})", R"({"artists":[{"id":"3"},{"id":"1"},{"id":"2"}]})"},
        {"edited here, edited and removed there", R"({"artists":[{"id":"1"},{"id":"2"}]})",
         R"({"artists":[{"id":"1","name":"A"},{"id":"2","name":"B"}]})", R"({"artists":[{"id":"1","name":"C"}]})",
         R"({"artists":[{"id":"1","name":"A"},{"id":"2","name":"B"}]})"},
        {"removed here", R"({"artists":[{"id":"1"},{"id":"2"}]})", R"({"artists":[{"id":"2"}]})",
         R"({"artists":[{"id":"1","name":"C"},{"id":"2","name":"D"}]})", R"({"artists":[{"id":"2","name":"D"}]})"},
        {"nothing there yet", R"({"artists":[]})", R"({"artists":[{"id":"1"}]})", "{}", R"({"artists":[{"id":"1"}]})"},
    };
    for (const auto &expected : cases)
        EXPECT_EQ(Json(between(expected.was, expected.is).appliedTo(map(expected.elsewhere))),
                  Json(map(expected.together)))
            << expected.name;
}

TEST(SettingsChangesTest, AnUntouchedListIsNoChange) {
    EXPECT_TRUE(between(R"({"artists":[{"id":"1"}]})", R"({"artists":[{"id":"1"}]})").isEmpty());
}

TEST(SettingsChangesTest, WhatWasChangedAgainWhileItWasSentIsStillToBeSent) {
    const char *before = R"({"dateFormat":"a","themeMode":"dark","artists":[{"id":"1"},{"id":"2"},{"id":"3"}]})";
    const auto sent = between(before, R"({"dateFormat":"b","themeMode":"light","artists":[{"id":"1","name":"A"}]})");
    EXPECT_EQ(sent.removedFrom(u"artists"), (QStringList{"2", "3"}));

    SettingsChanges now = sent;
    now.add("dateFormat", "b", "c");
    now.add("artists", Json::parse(R"([{"id":"1","name":"A"}])").value(),
            Json::parse(R"([{"id":"1","name":"A"},{"id":"2"}])").value());
    now.settle(sent);
    EXPECT_EQ(Json(now.stored()), Json::parse(R"({"dateFormat":"c","artists":{"2":{"id":"2"}}})").value());
    now.settle(SettingsChanges(now.stored()));
    EXPECT_TRUE(now.isEmpty());
}

} // namespace
