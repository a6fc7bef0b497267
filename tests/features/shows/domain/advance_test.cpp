#include "features/shows/domain/advance.h"

#include <gtest/gtest.h>

namespace {

Shared<AdvanceTemplate> clubForm() {
    AdvanceSection section{.id = "s", .title = "Club"};
    section.fields = {shared(AdvanceField{"doorsTime", "Doors open", "time"}),
                      shared(AdvanceField{"bar", "Bar closes"})};
    return shared(AdvanceTemplate{"club", "Club", {shared(section)}});
}

QString saidBy(const QList<AdvanceAnswer> &answers) {
    QStringList said;
    for (const auto &answer : answers)
        said << answer.label + ": " + answer.mine + " / " + answer.theirs + (answer.isAskedFor ? "" : "?");
    return said.join('\n');
}

TEST(Advance, ATemplatesFieldWithTheIdOfAStandardOneFillsThatToo) {
    ShowSchedule show;
    setAdvanceValue(show, "doorsTime", "19:00");
    setAdvanceValue(show, "bar", "02:00"); // there is no such field yet
    chooseAdvanceTemplate(show, clubForm());
    EXPECT_EQ(advanceValue(show, "doorsTime"), "19:00");
    EXPECT_EQ(advanceValue(show, "bar"), "");
    setAdvanceValue(show, "doorsTime", "20:00");
    setAdvanceValue(show, "bar", "01:00");
    EXPECT_EQ(show.doorsTime, "20:00");
    EXPECT_EQ(lostWithTemplate(show), QStringList{"Bar closes"});
    chooseAdvanceTemplate(show, nullptr);
    EXPECT_EQ(advanceValue(show, "doorsTime"), "20:00");
    EXPECT_FALSE(show.advanceData);
    EXPECT_EQ(lostWithTemplate(show), QStringList());
}

TEST(Advance, TheTimesAreAskedForWhateverTheTemplate) {
    ShowSchedule show;
    const auto sections = [&show] {
        QStringList titles;
        for (const auto &section : advanceForm(show).sections) titles << section->title;
        return titles.join(", ");
    };
    chooseAdvanceTemplate(show, clubForm());
    EXPECT_EQ(sections(), "Club") << "it asks for the time that it wants";
    const AdvanceSection bar{.id = "s", .title = "Bar", .fields = {shared(AdvanceField{"bar", "Bar closes"})}};
    chooseAdvanceTemplate(show, shared(AdvanceTemplate{"bar", "Bar", {shared(bar)}}));
    EXPECT_EQ(sections(), "Times, Bar");
    EXPECT_EQ(show.activeAdvanceTemplate->sections.size(), 1) << "it is stored as it is";
}

TEST(Advance, AnswersStandBesideOnesOwnValuesInTheOrderOfTheForm) {
    ShowSchedule show;
    show.doorsTime = "19:30";
    show.venueSubmission =
        JsonObject{{"bar", "01:00"}, {"curfewTime", " "}, {"doorsTime", "20:00"}, {"loadInTime", "15:00"}};
    EXPECT_EQ(saidBy(advanceAnswers(show)), "Load-in:  / 15:00\nDoors: 19:30 / 20:00\nA former question:  / 01:00?");
    chooseAdvanceTemplate(show, clubForm());
    EXPECT_EQ(saidBy(advanceAnswers(show)), "Doors open: 19:30 / 20:00\nBar closes:  / 01:00\nLoad-in:  / 15:00");
}

TEST(Advance, AFormThatCameBackUnchangedDiffersNowhere) {
    ShowSchedule show;
    show.parkingInfo = "Behind the house\nRing twice";
    show.venueSubmission = JsonObject{{"parkingInfo", "Behind the house\r\nRing twice"}}; // as browsers send it
    ASSERT_EQ(advanceAnswers(show).size(), 1);
    EXPECT_TRUE(advanceAnswers(show).first().isTaken());
}

TEST(Advance, ATimeIsTheSameHoweverItIsWritten) {
    const std::pair<const char *, bool> cases[]{{"3 pm", true},       {"3:00 PM", true}, {" 15:00 ", true},
                                                {"15.00", true},      {"3:00", false},   {"15:30", false},
                                                {"from 3 pm", false}, {"", false}};
    for (const auto &[theirs, isSame] : cases)
        EXPECT_EQ((AdvanceAnswer{.mine = "15:00", .theirs = theirs}).isTaken(), isSame) << theirs;
    EXPECT_FALSE((AdvanceAnswer{.mine = "", .theirs = "3 pm"}).isTaken());
    EXPECT_FALSE((AdvanceAnswer{.mine = "ask Ann", .theirs = "in the yard"}).isTaken());
}

TEST(Advance, AnUnknownStateIsADraft) {
    EXPECT_EQ(advanceState({.status = "archived"}), AdvanceState::Draft);
    ShowSchedule show;
    setAdvanceState(show, AdvanceState::Answered);
    EXPECT_EQ(show.status, "venue_submitted");
}

} // namespace
