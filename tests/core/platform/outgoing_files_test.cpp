#include "core/platform/outgoing_files.h"

#include "core/platform/atomic_file.h"
#include "support/fake_clock.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

class OutgoingFilesTest : public testing::Test {
protected:
    QString write(const QString &name, const QByteArray &content = "%PDF") {
        return resultOf(files.write(name, content));
    }
    static QByteArray contentOf(const QString &path) {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : "none";
    }

    const QTemporaryDir disk;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    OutgoingFiles files{disk.filePath("outgoing"), clock};
};

TEST_F(OutgoingFilesTest, EachKeepsItsNameForAWeek) {
    const QString first = write("Invoice-Hall.pdf", "1"), second = write("Invoice-Hall.pdf", "2");
    EXPECT_EQ(QFileInfo(second).fileName(), "Invoice-Hall.pdf");
    clock->advance(std::chrono::days(6));
    const QString later = write("Rider.pdf", "3");
    EXPECT_EQ(contentOf(first) + contentOf(second), "12");
    clock->advance(std::chrono::days(1));
    write("New.pdf");
    EXPECT_FALSE(QFileInfo::exists(QFileInfo(first).path()));
    EXPECT_FALSE(QFileInfo::exists(second));
    EXPECT_EQ(contentOf(later), "3");
}

TEST_F(OutgoingFilesTest, OneThatWasMadeWhileTheClockWasAYearAheadGoes) {
    const auto wrong = std::make_shared<FakeClock>(DateTime(QDate(2027, 3, 1)));
    const QString path = resultOf(OutgoingFiles(disk.filePath("outgoing"), wrong).write("Rider.pdf", "1"));
    write("New.pdf");
    EXPECT_FALSE(QFileInfo::exists(path));
}

TEST_F(OutgoingFilesTest, OnlyWhatItMadeIsDeleted) {
    const QDir folder(disk.filePath("outgoing"));
    ASSERT_TRUE(folder.mkpath("notes") && QDir(disk.path()).mkdir("home"));
    writeFileAtomically(folder.filePath("notes/a.txt"), "a");
    writeFileAtomically(disk.filePath("home/b.txt"), "b");
    ASSERT_TRUE(QFile::link(disk.filePath("home"), folder.filePath("1-link")));
    write("Rider.pdf");
    EXPECT_EQ(contentOf(folder.filePath("notes/a.txt")), "a");
    EXPECT_EQ(contentOf(disk.filePath("home/b.txt")), "b");
}

TEST_F(OutgoingFilesTest, TakesNamesAsTheyCome) {
    EXPECT_THROW(write("../Rider.pdf"), FileError);
    const QString longName = QString(150, QChar(0x3b1)) + ".pdf";
    const QString path = write(longName);
    EXPECT_TRUE(QFileInfo::exists(path));
    EXPECT_TRUE(path.endsWith(".pdf"));
    OutgoingFiles nowhere(QString(), clock);
    EXPECT_THROW(resultOf(nowhere.write("Rider.pdf", "")), FileError);
}

} // namespace
