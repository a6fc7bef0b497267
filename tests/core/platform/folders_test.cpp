#include "core/platform/folders.h"

#include <QFileInfo>
#include <gtest/gtest.h>

TEST(Folders, NobodyElseReadsTemporaryFiles) {
    Scope scope;
    const QFileInfo temporary(scope.read(foldersProvider).temporary);
    EXPECT_TRUE(temporary.isDir() && temporary.isWritable());
    EXPECT_FALSE(temporary.permissions() &
                 (QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther));
}
