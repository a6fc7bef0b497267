#include "features/planner/domain/rationale.h"

#include <gtest/gtest.h>

TEST(RationaleTest, OnlyALongOneIsShortened) {
    EXPECT_EQ(shownRationale("a\n\n \n\nb", false), (Rationale{"a\n\n \n\nb", false}));
    EXPECT_EQ(shownRationale("a\n\n \n\nb\n\nc", false), (Rationale{"a\n\nb", true}));
    EXPECT_EQ(shownRationale("a\n\n \n\nb\n\nc", true), (Rationale{"a\n\n \n\nb\n\nc", true}));
}
