#include "core/utils/file_name.h"

#include <gtest/gtest.h>

TEST(FileName, LacksWhatNoFileMayBeCalled) {
    EXPECT_EQ(fileNamePart("Summer/Run: \"East\""), "Summer_Run_ _East_");
    EXPECT_EQ(fileNamePart("AC/DC?\n", ""), "ACDC");
    EXPECT_EQ(fileNamePart("rider\u202Efdp.exe", ""), "riderfdp.exe");
}

TEST(FileName, HasRoomForMoreWhateverWasPasted) {
    EXPECT_EQ(fileNamePart(QString("é").repeated(1'000'000)), QString("é").repeated(75));
    EXPECT_EQ(fileNamePart("a" + QString("🎸").repeated(1'000'000)), "a" + QString("🎸").repeated(37));
}
