#include "core/typesetting/delta_block.h"

#include "features/shared/domain/document_text.h"

#include <gtest/gtest.h>

TEST(DeltaBlock, AListStaysWithTheLineThatIntroducesIt) {
    const Block block = setDelta(readDocument("Hello\n\nTour dates:\n\n- Leeds\n- York"), 200);
    QList<bool> stays;
    for (const Strip &strip : block) stays << strip.staysWithNext;
    EXPECT_EQ(stays, QList<bool>({false, false, true, true, false, false, false})) << "with the room between them";
}

TEST(DeltaBlock, AnIndentedLineIsSetInAsFarAsAnItem) {
    const auto leftOf = [](const LineAttributes &attributes) {
        return setDelta({{{{"a. Deposit", {}}}, attributes}}, 200).first().drawings.first().place.x();
    };
    EXPECT_EQ(leftOf({}), 0);
    EXPECT_EQ(leftOf({.indent = 1}), leftOf({.kind = LineKind::BulletItem, .indent = 1}));
}
