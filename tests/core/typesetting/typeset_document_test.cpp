#include "core/typesetting/typeset_document.h"

#include <gtest/gtest.h>

namespace {

const PageFormat format{.size = {100, 120}, .margin = 10}; // 100 points high between its margins

Block bar(double height) {
    return {{.height = height, .drawings = {{{}, [](QPainter &) {}}}}};
}

Block bars(int count, double height) {
    Block all;
    for (int i = 0; i < count; ++i) all += bar(height);
    return all;
}

// How far below the margin the drawings of each page stand.
QList<QList<double>> placesOf(const Block &content) {
    QList<QList<double>> places;
    for (const auto &page : setOnPages("", format, content).pages) {
        places.emplaceBack();
        for (const Drawing &drawing : page) places.last() << drawing.place.y() - format.margin;
    }
    return places;
}

using Places = QList<QList<double>>;

} // namespace

TEST(TypesetDocument, APageEndsWhereItMay) {
    EXPECT_EQ(placesOf({}), Places{{}}) << "there is always a page";
    EXPECT_EQ(placesOf(bars(5, 40)), (Places{{0, 40}, {0, 40}, {0}}));
    EXPECT_EQ(placesOf(bar(60) + withNext(bar(20)) + bar(40)), (Places{{0}, {0, 20}})) << "a heading";
    EXPECT_EQ(placesOf(bar(60) + undivided(bars(2, 30))), (Places{{0}, {0, 30}}));
    EXPECT_EQ(placesOf(bar(10) + undivided(bars(4, 40))), (Places{{0}, {0, 40}, {0, 40}})) << "higher than a page";
}

TEST(TypesetDocument, NoRoomIsLeftWhereAPageBegins) {
    EXPECT_EQ(placesOf(bar(90) + space(20) + bar(30)), (Places{{0}, {0}}));
    EXPECT_EQ(placesOf(bar(100) + space(20)), (Places{{0}})) << "nor is there a page for it";
}

TEST(TypesetDocument, ATableHasItsHeadOnEachPage) {
    const auto head = std::make_shared<Block>(bar(10));
    Block rows = bars(4, 40);
    for (Strip &row : rows) row.head = head;
    EXPECT_EQ(placesOf(withNext(*head) + rows), (Places{{0, 10, 50}, {0, 10, 50}}));
}

TEST(TypesetDocument, WhatFollowsASpringStandsAtTheBottom) {
    EXPECT_EQ(placesOf(bar(20) + undivided(spring() + bars(2, 15))), (Places{{0, 70, 85}}));
    EXPECT_EQ(placesOf(bar(90) + undivided(spring() + bars(2, 15))), (Places{{0}, {70, 85}}));
}

TEST(TypesetDocument, ColumnsAreDividedWhereAllOfThemMay) {
    const Block row = beside({{0, bars(4, 30)}, {50, bar(40)}});
    ASSERT_EQ(row.size(), 3) << "below 60, 90 and 120";
    EXPECT_EQ(heightOf(row), 120);
    EXPECT_EQ(row.first().drawings.size(), 3);
}

// It would take minutes, which the test's time limit doesn't give.
TEST(TypesetDocument, AnAddressOfCountlessLinesKeepsNobodyBusy) {
    const Block lines(60'000, Strip{.height = 1});
    EXPECT_EQ(beside({{0, lines}, {50, lines}}).size(), lines.size());
}
