#include "core/platform/outgoing_files.h"

#include "support/run_loop.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

QByteArray contentOf(const QString &path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("nothing");
}

} // namespace

TEST(OutgoingFiles, KeepTheirNamesAndGoAfterAWeek) {
    const QTemporaryDir disk;
    OutgoingFiles files(disk.filePath("outgoing"));
    const QString first = resultOf(files.write("Plan.pdf", "one")), second = resultOf(files.write("Plan.pdf", "two"));
    EXPECT_EQ(QFileInfo(first).fileName(), "Plan.pdf");
    EXPECT_EQ(contentOf(first) + contentOf(second), "onetwo");

    QFile file(first);
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    file.setFileTime(QDateTime::currentDateTime().addDays(-8), QFileDevice::FileModificationTime);
    file.close();
    resultOf(files.deleteOld());
    EXPECT_FALSE(QFileInfo::exists(QFileInfo(first).path()));
    EXPECT_EQ(contentOf(second), "two");
}
