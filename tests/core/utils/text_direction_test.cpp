#include "core/utils/text_direction.h"

#include <QTextLayout>
#include <gtest/gtest.h>

namespace {

double placeOf(const QString &line, const QString &part) {
    QTextLayout layout(line);
    QTextOption option;
    option.setTextDirection(line.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight); // as screens draw it
    layout.setTextOption(option);
    layout.beginLayout();
    const QTextLine shown = layout.createLine();
    layout.endLayout();
    return shown.cursorToX(int(line.indexOf(part)));
}

TEST(NamesInLine, WhatFollowsANameStandsBehindItInWhateverScript) {
    for (const QString name : {"Fairuz", "فيروز", "שלמה ארצי", "فيروز Live"}) {
        EXPECT_LT(placeOf(inLine(name) + " (12)", name), placeOf(inLine(name) + " (12)", "2)")) << name.toStdString();
        EXPECT_FALSE((inLine(name) + " (Dec 2026)").isRightToLeft()) << name.toStdString();
    }
    EXPECT_EQ(inLine("Glass Harbour"), "Glass Harbour");
}

} // namespace
