#include "core/platform/atomic_file.h"

#include <gtest/gtest.h>

#include <csignal>
#include <sys/resource.h>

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
        EXPECT_NE(std::string_view(failure.what()).find(qt_error_string(ENOSPC).toStdString()), std::string_view::npos)
            << failure.what();
    }
    EXPECT_EQ(stored(), "first");
    EXPECT_EQ(names(), QStringList({"tour.json"}));
}

TEST_F(AtomicFileTest, SaysWhyAFileIsWrittenOnlyInPart) {
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &limit), 0);
    const rlimit small{100'000, limit.rlim_max};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &small), 0);
    std::string reason;
    try {
        writeFileAtomically(path, QByteArray(150'000, 'x'));
    } catch (const FileError &failure) {
        reason = failure.what();
    }
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, before);
    EXPECT_TRUE(reason.ends_with(qt_error_string(EFBIG).toStdString())) << reason;
    EXPECT_EQ(names(), QStringList());
}

TEST_F(AtomicFileTest, SaysWhyAFileCannotBeReplaced) {
    ASSERT_TRUE(QDir().mkpath(path + "/taken"));
    EXPECT_THROW(writeFileAtomically(path, "text"), FileError);
    EXPECT_EQ(names(), QStringList());
    EXPECT_THROW(writeFileAtomically("/dev/null/folder/file", "text"), FileError);
}
