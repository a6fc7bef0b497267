#include "core/utils/file_name.h"

#include <gtest/gtest.h>

TEST(FileName, LacksWhatNoFileMayBeCalled) {
    EXPECT_EQ(fileNamePart("Summer/Run: \"East\""), "Summer_Run_ _East_");
    EXPECT_EQ(fileNamePart("AC/DC?\n", ""), "ACDC");
}
