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
        {"a field each, and a removed one", R"({"artists":[{"id":"1","name":"A","bio":"a"},{"id":"2","name":"B"}]})",
         R"({"artists":[{"id":"1","name":"C","bio":"a"},{"id":"2","name":"D"}]})",
         R"({"artists":[{"id":"1","name":"B","bio":"b"}]})",
         R"({"artists":[{"id":"1","name":"C","bio":"b"},{"id":"2","name":"D"}]})"},
        {"a form is one value", R"({"advanceTemplates":[{"id":"1","name":"A","sections":[]}]})",
         R"({"advanceTemplates":[{"id":"1","name":"C","sections":[]}]})",
         R"({"advanceTemplates":[{"id":"1","name":"A","sections":[1]}]})",
         R"({"advanceTemplates":[{"id":"1","name":"C","sections":[]}]})"},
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

TEST(SettingsChangesTest, OlderVersionsKeptWholeArtists) {
    const SettingsChanges stored(map(R"({"dateFormat":"b","artists":{"1":{"id":"1","name":"A"},"2":null}})"));
    EXPECT_EQ(Json(stored.appliedTo(map(R"({"artists":[{"id":"2"},{"id":"1","name":"B","bio":"b"}]})"))),
              Json(map(R"({"artists":[{"id":"1","name":"A"}],"dateFormat":"b"})")));
}

TEST(SettingsChangesTest, WhatArrivedWithoutAnAnswerIsNotPutBack) {
    SettingsChanges changes = between(R"({"artists":[]})", R"({"artists":[{"id":"1","name":"A"}]})");
    const JsonObject nothing;
    EXPECT_EQ(Json(changes.handOver(nothing).appliedTo(nothing)), Json(map(R"({"artists":[{"id":"1","name":"A"}]})")));
    const JsonObject theirs = map(R"({"artists":[{"id":"1","name":"A","bio":"b"}]})");
    EXPECT_EQ(Json(changes.appliedTo(theirs)), Json(theirs)) << "others have gone on with the artist";
    EXPECT_EQ(Json(changes.appliedTo(nothing)), Json(map(R"({"artists":[{"id":"1","name":"A"}]})"))) << "or it did not";
}

TEST(SettingsChangesTest, WhatWasChangedAgainWhileItWasSentIsStillToBeSent) {
    const char *before = R"({"dateFormat":"a","themeMode":"dark","artists":[{"id":"1"},{"id":"2"},{"id":"3"}]})";
    SettingsChanges now = between(before, R"({"dateFormat":"b","themeMode":"light",)"
                                          R"("artists":[{"id":"1","name":"A","bio":"a"},{"id":"4","name":"D"}]})");
    const SettingsChanges sent = now.handOver(map(before));
    EXPECT_EQ(sent.removedFrom(u"artists"), (QStringList{"2", "3"}));

    now.add("dateFormat", "b", "c");
    now.add("artists", Json::parse(R"([{"id":"1","name":"A","bio":"a"},{"id":"4","name":"D"}])").value(),
            Json::parse(R"([{"id":"1","name":"A","bio":"b"},{"id":"2"},{"id":"4","name":"D"}])").value());
    now.settle(sent);
    EXPECT_EQ(Json(now.appliedTo(map(R"({"artists":[{"id":"1","name":"B","bio":"a"}]})"))),
              Json(map(R"({"artists":[{"id":"1","name":"B","bio":"b"},{"id":"2"}],"dateFormat":"c"})")));
    now.settle(SettingsChanges(now.stored()));
    EXPECT_TRUE(now.isEmpty());
}

} // namespace
