#include "features/shows/domain/stage_plot.h"

#include "features/shows/domain/sheet_list.h"
#include "features/tours/domain/show_schedule.h"

#include <gtest/gtest.h>

namespace {

constexpr QSizeF size(0.2, 0.1);

TEST(StagePlot, PiecesStayOnTheStageWhole) {
    EXPECT_EQ(onStage({0.5, 0.5}, size), QPointF(0.5, 0.5));
    EXPECT_EQ(onStage({-3, 1.7}, size), QPointF(0.1, 0.95));
    EXPECT_EQ(onStage({0.9, 0.2}, {2, 2}), QPointF(1, 1)) << "a stage that is smaller than the piece";
}

TEST(StagePlot, NewPiecesDontCoverOthers) {
    QList<Shared<StagePlotItem>> pieces;
    for (int i = 0; i < 20; ++i) {
        const QPointF place = freePlace(pieces, size);
        for (const auto &other : pieces)
            EXPECT_TRUE(std::abs(other->x - place.x()) >= size.width() - 1e-9 ||
                        std::abs(other->y - place.y()) >= size.height() - 1e-9)
                << i;
        pieces << shared(StagePlotItem{.x = place.x(), .y = place.y()});
    }
    for (int i = 0; i < 100; ++i) pieces << shared(StagePlotItem{.x = i % 10 / 10., .y = i / 10 / 10.});
    EXPECT_EQ(freePlace(pieces, size), QPointF(0.5, 0.5)) << "a full stage has no place left";
}

TEST(StagePlot, PiecesStayWithTheirChannels) {
    ShowSchedule show;
    show.inputList = {shared(InputListChannel{.id = "kick", .channelNumber = 1}),
                      shared(InputListChannel{.id = "bass", .channelNumber = 2})};
    show.stagePlotItems = {shared(StagePlotItem{.label = "Kick", .channelNumber = 1}),
                           shared(StagePlotItem{.label = "Bass", .channelNumber = 2}),
                           shared(StagePlotItem{.label = "Fan"})};
    const auto renumber = [&show](const QString &id, const QString &number) { // as it is typed
        for (const SheetRow &row : ShowLists::channels.rows(show))
            if (row.id == id) {
                QStringList cells = row.cells;
                cells[0] = number;
                ShowLists::channels.write(show, row, cells);
                break;
            }
    };
    const auto linked = [&show] {
        QStringList links;
        for (const auto &piece : show.stagePlotItems)
            links << *piece->label + ' ' + QString::number(piece->channelNumber.value_or(0));
        return links.join(", ");
    };
    renumber("kick", "2");
    renumber("bass", "");
    renumber("bass", "1");
    EXPECT_EQ(linked(), "Kick 2, Bass 1, Fan 0");
    renumber("kick", "1"); // on the way to 12
    renumber("kick", "12");
    EXPECT_EQ(linked(), "Kick 12, Bass 1, Fan 0");
    for (const auto &piece : show.stagePlotItems) EXPECT_FALSE(piece->channelId) << "the number tells it";
}

TEST(StagePlot, TurnsStayWithinOne) {
    for (const auto &[degrees, turned] : {std::pair(-90., 270.), std::pair(360., 0.), std::pair(765., 45.)})
        EXPECT_EQ(withinTurn(degrees), turned);
}

TEST(StagePlot, ARemovedPieceComesBackOnce) {
    ShowSchedule show;
    show.stagePlotItems = {shared(StagePlotItem{.id = "a", .label = "Kick", .others = {{"colour", "red"}}})};
    const ShowEdit restore = restoringPiece(show, "a");
    removePiece(show, "a");
    changePiece(show, "a", [](StagePlotItem &piece) { piece.x = 1; });
    EXPECT_TRUE(show.stagePlotItems.isEmpty());
    restore(show);
    restore(show);
    ASSERT_EQ(show.stagePlotItems.size(), 1);
    EXPECT_EQ(show.stagePlotItems.first()->others[u"colour"], Json("red"));
}

} // namespace
