#include "core/values/records.h"

#include <gtest/gtest.h>

namespace {

struct Word {
    QString text;
    static Word fromMap(const Json &json) {
        if (!json.isMap()) throw ReadError("no word");
        return {json[u"text"].toString()};
    }
    JsonObject toMap() const { return {{"text", text}}; }
};
using Words = Records<Word>;

Words read(const char *json) { return Words::read(Json::parse(json).value().list(), "word"); }
QByteArray written(const Words &words) { return Json(words.write()).toUtf8(); }
Shared<Word> word(const char *text) { return std::make_shared<const Word>(Word{text}); }

} // namespace

TEST(Records, WritesBackWhatItCouldNotRead) {
    for (const char *json :
         {R"([7,{"text":"a"},"x",null,{"text":"b"},{"text":"c"},[1.0]])", "[7]", R"([{"text":"a"},7])", "[]"})
        EXPECT_EQ(written(read(json)), json);
}

TEST(Records, EditsSeeTheRecordsAlone) {
    const Words words = read(R"([{"text":"a"},7,{"text":"b"}])");
    ASSERT_EQ(words.size(), 2);

    Words changed = words;
    changed[1] = word("B");
    changed.append(word("c"));
    EXPECT_EQ(written(changed), R"([{"text":"a"},7,{"text":"B"},{"text":"c"}])");

    changed = QList{words[1]};
    EXPECT_EQ(written(changed), R"([{"text":"b"},7])");
    changed = {};
    EXPECT_EQ(written(changed), "[7]");
    changed = Words();
    EXPECT_EQ(written(changed), "[]");
}

TEST(Records, EqualMeansTheSameRecordsAndTheSameRest) {
    const Words words = read(R"([{"text":"a"},7])");
    Words same;
    same.append(words[0]);
    EXPECT_FALSE(same == words);
    same.unread = words.unread;
    EXPECT_TRUE(same == words);
    EXPECT_FALSE(read(R"([{"text":"a"},7])") == words);
}

TEST(Records, WhatWasWrittenIsReadAsTheSameRecord) {
    Words words{shared(Word{"a"}), shared(Word{"b"})};
    Json::List written = words.write();
    EXPECT_TRUE(Words::read(written, "word") == words);

    JsonObject changed = written[1].map();
    changed.set("text", "c");
    written[1] = changed;
    Words read = Words::read(written, "word");
    EXPECT_EQ(read[0], words[0]);
    EXPECT_EQ(read[1]->text, "c");
    EXPECT_EQ(words[1]->text, "b");

    struct Letter {
        QString text;
        static Letter fromMap(const Json &json) { return {json[u"text"].toString()}; }
    };
    EXPECT_EQ(recordOf<Letter>(written[0])->text, "a"); // of another kind

    const std::weak_ptr<const Word> first = words[0];
    words = {};
    EXPECT_FALSE(first.expired());
    read = {};
    EXPECT_TRUE(first.expired()); // its map doesn't keep it
    EXPECT_EQ(recordOf<Word>(written[0])->text, "a");
}
