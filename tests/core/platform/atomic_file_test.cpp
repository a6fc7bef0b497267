#include "core/platform/atomic_file.h"

#include <gtest/gtest.h>

namespace {

struct AtomicFileTest : testing::Test {
    QTemporaryDir folder;
    QString path = folder.filePath("tours/a/tour.json");

    QByteArray stored() const {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "(cannot be read)";
    }
    QStringList names() const { return QFileInfo(path).dir().entryList(QDir::Files | QDir::System | QDir::Hidden); }
};

} // namespace

TEST_F(AtomicFileTest, ReplacesTheOldFileWhateverACrashLeftBehind) {
    writeFileAtomically(path, "first");
    QFile half(path + ".tmp");
    ASSERT_TRUE(half.open(QIODevice::WriteOnly));
    half.write("a much longer text of which only the beginning was wr");
    half.close();
    EXPECT_EQ(stored(), "first");
    writeFileAtomically(path, "second");
    EXPECT_EQ(stored(), "second");
    EXPECT_EQ(names(), QStringList({"tour.json"}));
}

TEST_F(AtomicFileTest, KeepsTheOldFileWhenTheDiskIsFull) {
    writeFileAtomically(path, "first");
    ASSERT_TRUE(QFile::link("/dev/full", path + ".tmp"));
    try {
        writeFileAtomically(path, "second");
        ADD_FAILURE() << "the disk was full";
    } catch (const FileError &failure) {
        EXPECT_NE(std::string_view(failure.what()).find("No space left"), std::string_view::npos) << failure.what();
    }
    EXPECT_EQ(stored(), "first");
    EXPECT_EQ(names(), QStringList({"tour.json"}));
}

TEST_F(AtomicFileTest, SaysWhyAFileCannotBeReplaced) {
    ASSERT_TRUE(QDir().mkpath(path + "/taken"));
    EXPECT_THROW(writeFileAtomically(path, "text"), FileError);
    EXPECT_EQ(names(), QStringList());
    EXPECT_THROW(writeFileAtomically("/dev/null/folder/file", "text"), FileError);
}
