#include "features/promotion/domain/press_contact.h"

#include <gtest/gtest.h>

TEST(PressContactTest, ANumberMayBeWrittenAsPeopleDo) {
    for (const char *right : {"", "+4684650041", "+46 8 465 004 11", "+1 (212) 555-0100", "+٤٦ ٨ ٤٦٥ ٠٠٤ ١١"})
        EXPECT_EQ(problemWithPhone(right), "") << right;
    for (const char *wrong : {"0113 496 0000", "+", "+46 8 call me", "+1234567890123456"})
        EXPECT_NE(problemWithPhone(wrong), "") << wrong;
    EXPECT_EQ(problemWithEmail("press@a-band.museum"), "");
    EXPECT_NE(problemWithEmail("press at band"), "");
}
