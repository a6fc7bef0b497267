#include "core/platform/remove_folder.h"

#include <QDir>
#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(RemoveFolder, TakesOnlyWhatIsNamedExactly) {
    const QTemporaryDir disk;
    const QDir files(disk.path());
    ASSERT_TRUE(files.mkpath("home/tours") && files.mkpath("gone/inner"));
    ASSERT_TRUE(QFile::link(files.filePath("home"), files.filePath("link")));
    ASSERT_TRUE(QFile::link(files.filePath("home"), files.filePath("gone/inner/link")));
    const QString before = QDir::currentPath();
    QDir::setCurrent(files.filePath("home"));
    for (const QString &path : {QString(), QString("."), QString("tours"), QString("../home"), files.filePath("link"),
                                files.filePath("link/"), files.filePath("link/.")})
        EXPECT_FALSE(removeFolder(path)) << path;
    QDir::setCurrent(before);
    EXPECT_TRUE(removeFolder(files.filePath("gone"))); // links in it go, what they point to stays
    EXPECT_TRUE(removeFolder(files.filePath("gone")));
    EXPECT_FALSE(files.exists("gone"));
    EXPECT_TRUE(files.exists("home/tours"));

    ASSERT_TRUE(files.mkpath("home/old"));
    EXPECT_TRUE(removeFolder(files.filePath("link/old"))); // a link on the way is the user's own
    EXPECT_FALSE(files.exists("home/old"));
}
