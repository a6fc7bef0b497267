#include "core/widgets/tile_layout.h"

#include <gtest/gtest.h>

namespace {

TEST(TileLayout, takesAsManyColumnsAsFit) {
    const TileOptions fields{.minimumWidth = 260, .maximumColumns = 2, .spacing = 16};
    EXPECT_EQ(tileColumns(536, 1, 5, fields), 2);
    EXPECT_EQ(tileColumns(535, 1, 5, fields), 1);
    EXPECT_EQ(tileColumns(1055, 2, 5, fields), 1);
    EXPECT_EQ(tileColumns(1056, 2, 5, fields), 2);
    EXPECT_EQ(tileColumns(9000, 1, 5, fields), 2);
    EXPECT_EQ(tileColumns(1000, 1, 3, {}), 3);
    EXPECT_EQ(tileColumns(165, 1, 3, {}), 1);
    EXPECT_EQ(tileColumns(10, 1, 3, {}), 1);
    EXPECT_EQ(tileColumns(1000, 1, 0, {}), 1);
}

TEST(TileLayout, tilesOfARowAreEquallyWideAndHigh) {
    QWidget page;
    auto *layout = new TileLayout(&page, {.minimumWidth = 100, .spacing = 10, .runSpacing = 20});
    QList<QWidget *> tiles;
    for (const int height : {30, 50, 40}) {
        tiles << new QWidget;
        tiles.last()->setMinimumHeight(height);
        layout->addWidget(tiles.last());
    }
    layout->setGeometry({0, 0, 310, 200});
    EXPECT_EQ(tiles[1]->geometry(), QRect(160, 0, 150, 50));
    EXPECT_EQ(tiles[0]->geometry(), QRect(0, 0, 150, 50));
    EXPECT_EQ(tiles[2]->geometry(), QRect(0, 70, 150, 40));
    EXPECT_EQ(layout->heightForWidth(310), 110);
}

} // namespace
