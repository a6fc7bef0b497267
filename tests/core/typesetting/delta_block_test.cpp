#include "core/typesetting/delta_block.h"

#include "features/shared/domain/document_text.h"

#include <gtest/gtest.h>

namespace {

// "Hello Tour+ Leeds", with the room between them left out.
QString told(const QString &text) {
    QStringList lines;
    for (const Strip &strip : setDelta(readDocument(text), 200))
        if (!strip.isSpace) lines << strip.drawings.last().text + (strip.staysWithNext ? "+" : "");
    return lines.join(' ');
}

TEST(DeltaBlock, WhatIntroducesOtherLinesStaysWithThem) {
    const std::pair<const char *, const char *> cases[] = {
        {"Hello\n\nDates:\n\n- Leeds\n- York", "Hello Dates:+ Leeds York"},
        {"**8. CREW**\n\nTwo **strong** hands\n\n**The end**", "8. CREW+ Two strong hands The end"},
        {"8. CREW\n\n**Two**\n\nhands", "8. CREW+ Two+ hands"},
        {"- **Crew**\n\nTwo", "Crew+ Two"},
        {"**Leeds**\n**York**\n**Hull**\n**Bath**\n**Rye**\nTickets", "Leeds+ York+ Hull+ Bath Rye Tickets"},
    };
    for (const auto &[text, expected] : cases) EXPECT_EQ(told(text), expected);
}

TEST(DeltaBlock, AnIndentedLineIsSetInAsFarAsAnItem) {
    const auto leftOf = [](const LineAttributes &attributes) {
        return setDelta({{{{"a. Deposit", {}}}, attributes}}, 200).first().drawings.first().place.x();
    };
    EXPECT_EQ(leftOf({}), 0);
    EXPECT_EQ(leftOf({.indent = 1}), leftOf({.kind = LineKind::BulletItem, .indent = 1}));
}

} // namespace
