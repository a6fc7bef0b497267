#include "features/shows/domain/sheet_list.h"

#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"

#include <gtest/gtest.h>

namespace {

QString linesOf(const SheetList &list, const ShowSchedule &show) {
    QStringList lines;
    for (const SheetRow &row : list.rows(show)) lines << row.cells.join('|');
    return lines.join('\n');
}

TEST(SheetList, WritesOnlyTheCellsThatDiffer) {
    ShowSchedule show;
    show.guestList = {
        shared(GuestEntry{.id = "a", .name = "Sofia", .plusOnes = 2, .others = {{"table", 7}}}),
        shared(GuestEntry{.id = "b", .name = "Noah"}),
    };
    const SheetRow sofia = ShowLists::guests.rows(show).first();
    ShowLists::guests.write(show, {"a", {"Sofia", "1", ""}}, {"Sofia B.", "1", ""}); // two companions by now
    EXPECT_EQ(linesOf(ShowLists::guests, show), "Sofia B.|2|\nNoah||");
    EXPECT_EQ(show.guestList.first()->others[u"table"], Json(7));

    ShowLists::guests.remove(show, sofia);
    ShowLists::guests.write(show, sofia, {"Sofia", "2", "Table 7"});
    EXPECT_EQ(linesOf(ShowLists::guests, show), "Noah||\nSofia|2|Table 7") << "what is typed isn't lost with its row";
}

TEST(SheetList, LinesWithoutAnIdAreFoundByTheirText) {
    ShowSchedule show;
    show.riderTechnical = {"Water", "Riser", "Water"};
    const SheetList &rider = ShowLists::technicalRider;
    const SheetRow second = rider.rows(show).last();
    const ShowEdit restore = rider.restoring(show, second);
    rider.remove(show, second);
    EXPECT_EQ(linesOf(rider, show), "Water\nRiser");
    restore(show);
    rider.move(show, second, {.cells = {"Riser"}});
    EXPECT_EQ(linesOf(rider, show), "Water\nWater\nRiser");
    rider.write(show, {.cells = {"Riser"}}, {"Riser 2 x 2 m"});
    rider.write(show, {.cells = {""}}, {"Four mixes"});
    EXPECT_EQ(linesOf(rider, show), "Water\nWater\nRiser 2 x 2 m\nFour mixes");
}

TEST(SheetList, ANewChannelGetsTheNextNumber) {
    ShowSchedule show;
    show.inputList = {shared(InputListChannel{.channelNumber = 4, .instrument = "Bass"})};
    ShowLists::channels.write(show, {"x", {"", "", "", "", ""}}, {"", "Kick", "", "", ""});
    EXPECT_EQ(linesOf(ShowLists::channels, show), "4|Bass|||\n5|Kick|||");
}

TEST(SheetList, ARestoredRowComesBackOnceAndWhole) {
    ShowSchedule show;
    show.crewSheet = {shared(CrewMember{.id = "a", .name = "Jo", .others = {{"phone", "1"}}}),
                      shared(CrewMember{.id = "b", .name = "Bo"})};
    const ShowEdit restore = ShowLists::crew.restoring(show, {.id = "a"});
    ShowLists::crew.remove(show, {.id = "a"});
    restore(show);
    restore(show);
    EXPECT_EQ(linesOf(ShowLists::crew, show), "Jo|||\nBo|||");
    EXPECT_EQ(show.crewSheet.first()->others[u"phone"], Json("1"));
}

} // namespace
