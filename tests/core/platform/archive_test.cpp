#include "core/platform/archive.h"

#include "core/platform/platform_error.h"

#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

TEST(Archive, IsLeftPackedWhereTheDiskHasNoRoomForIt) {
    const QTemporaryDir disk;
    const QString archive = disk.filePath("small.zip");
    QDir().mkpath(disk.filePath("tours"));
    QFile large(disk.filePath("tours/large.json"));
    ASSERT_TRUE(large.open(QIODevice::WriteOnly) && large.resize(1'000'000));
    packFolder(disk.filePath("tours"), archive);
    ASSERT_LT(QFileInfo(archive).size(), 10'000);

    const QString folder = disk.filePath("unpacked");
    EXPECT_THROW(unpackInto(archive, folder, 999'999), PlatformError);
    EXPECT_FALSE(QFile::exists(folder));
    unpackInto(archive, folder);
    EXPECT_EQ(QFileInfo(folder + "/large.json").size(), 1'000'000);
}
