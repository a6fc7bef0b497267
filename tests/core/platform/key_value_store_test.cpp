#include "core/platform/key_value_store.h"

#include "core/platform/atomic_file.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

class KeyValueFileTest : public testing::Test {
protected:
    QTemporaryDir folder;
    const QString path = folder.filePath("data/preferences.json");

    QByteArray content() const {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    QStringList setAside() const {
        return QDir(folder.filePath("data")).entryList({"preferences.json.damaged-*"}, QDir::Files);
    }
};

TEST_F(KeyValueFileTest, EveryKindComesBackAsItself) {
    {
        const auto store = openKeyValueFile(path);
        (void)store->set("text", "true");
        (void)store->set("flag", true);
        (void)store->set("whole", 3);
        (void)store->set("price", 3.0);
        (void)store->set("texts", QStringList{"a", "b"});
        (void)store->set("gone", "x");
        (void)store->remove("gone");
        EXPECT_TRUE(store->value("flag").isBool()); // before anything is on disk
        resultOf(store->written());
    }
    const auto store = openKeyValueFile(path);
    EXPECT_EQ(store->value("text"), Json("true"));
    EXPECT_EQ(store->value("flag"), Json(true));
    EXPECT_EQ(store->value("whole"), Json(3));
    EXPECT_EQ(store->value("price"), Json(3.0));
    EXPECT_EQ(store->texts("texts"), QStringList({"a", "b"}));
    EXPECT_EQ(store->texts("text"), QStringList());
    EXPECT_FALSE(store->contains("gone"));
}

TEST_F(KeyValueFileTest, ADamagedFileIsKeptAsideAndTheStoreGoesOn) {
    for (const QByteArray damaged : {R"({"theme":"da)", "[1]", "", "\xff\xfe"}) {
        writeFileAtomically(path, damaged);
        const auto store = openKeyValueFile(path);
        EXPECT_TRUE(store->keys().isEmpty());
        resultOf(store->set("theme", "light"));
        EXPECT_EQ(content(), R"({"theme":"light"})");
        ASSERT_EQ(setAside().size(), 1);
        QFile aside(folder.filePath("data/" + setAside().first()));
        ASSERT_TRUE(aside.open(QIODevice::ReadOnly));
        EXPECT_EQ(aside.readAll(), damaged);
        aside.remove();
    }
}

TEST_F(KeyValueFileTest, AFailedWriteIsToldAndCaughtUpWithTheNextOne) {
    const auto store = openKeyValueFile(path);
    QDir().mkpath(path); // a folder stands where the file belongs
    EXPECT_THROW(resultOf(store->set("first", 1)), FileError);
    EXPECT_EQ(store->value("first"), Json(1));
    EXPECT_THROW(resultOf(store->written()), FileError);
    QDir().rmdir(path);
    resultOf(store->written());
    EXPECT_EQ(content(), R"({"first":1})");
    resultOf(store->set("second", 2));
    EXPECT_EQ(content(), R"({"first":1,"second":2})");
}

// Holds back its writes until the test lets them end.
struct SlowStore : KeyValueStore {
    QList<Answer<void>> open;
    QList<JsonObject> seen;
    Task<> write(JsonObject values) override {
        seen.append(values);
        open.append(Answer<void>());
        return open.last().task();
    }
};

TEST(KeyValueStore, ChangesDuringAWriteGoTogetherIntoTheNextAndNothingOvertakes) {
    const auto store = std::make_shared<SlowStore>();
    const Task<> first = store->set("a", 1);
    const Task<> second = store->set("a", 2);
    const Task<> third = store->set("b", 3);
    ASSERT_EQ(store->seen.size(), 1);

    store->open[0].give();
    EXPECT_TRUE(first.ready());
    EXPECT_FALSE(second.ready());
    EXPECT_FALSE(store->written().ready());
    ASSERT_EQ(store->seen.size(), 2);
    EXPECT_EQ(store->seen[1], JsonObject({{"a", 2}, {"b", 3}}));

    store->open[1].give();
    EXPECT_TRUE(second.ready() && third.ready() && store->written().ready());
    EXPECT_EQ(store->seen.size(), 2);
}

TEST(LocalBoxes, OneNameIsOneBoxAndNoPath) {
    FakeLocalBoxes boxes;
    (void)boxes.open("settings")->set("theme_mode", "ThemeMode.light");
    EXPECT_EQ(boxes.open("settings")->value("theme_mode"), Json("ThemeMode.light"));
    EXPECT_FALSE(boxes.open("other")->contains("theme_mode"));
    EXPECT_THROW(boxes.open("../settings"), std::invalid_argument);
}

} // namespace
