#include "features/tours/presentation/tour_text.h"

#include "support/open_tour.h"

#include <QtTest>

namespace {

using namespace std::chrono_literals;

class TourTextTest : public TourFixture {
protected:
    QString storedText() { return setTimes.read(*stored()); }
    void storeElsewhere(const QString &text) {
        change([&](Tour &tour) { tour = setTimes.write(tour, text); });
        runPending();
    }
    const TourText setTimes = noteText("Set times");
};

TEST_F(TourTextTest, StoredTextNeverReplacesTypingAndRefusedTextStays) {
    QString shown = "-";
    TourTextKeeper keeper(scope, tourId, setTimes, [&](const QString &text) { shown = text; }, nullptr);
    EXPECT_EQ(shown, "");
    storeElsewhere("21:00");
    ASSERT_TRUE(runUntil([&] { return shown == "21:00"; }));

    keeper.typed("22");
    storeElsewhere("20:00");
    EXPECT_EQ(shown, "21:00") << "the control keeps what is typed";

    refuseWrites(true);
    keeper.store();
    EXPECT_TRUE(runUntil([&] { return keeper.hasUnstored(); }));
    refuseWrites(false);
    keeper.store();
    EXPECT_TRUE(runUntil([&] { return storedText() == "22"; }));
    EXPECT_EQ(shown, "21:00");
}

TEST_F(TourTextTest, LinesOfOthersStandBesideWhatIsBeingTyped) {
    storeElsewhere("Doors 19:00");
    TourTextField field(scope, tourId, setTimes, {.lines = 3});
    field.show();
    field.activateWindow();
    field.setFocus();
    ASSERT_TRUE(runUntil([&] { return field.textEdit()->hasFocus(); }));
    field.textEdit()->moveCursor(QTextCursor::End);
    QTest::keyClicks(field.textEdit(), ", sharp");
    storeElsewhere("Load in 15:00\nDoors 19:00");
    EXPECT_EQ(field.text(), "Load in 15:00\nDoors 19:00, sharp");
    QTest::keyClicks(field.textEdit(), "!");

    refuseWrites(true);
    clock->advance(500ms);
    resultOf(repository()->idle());
    runPending();
    refuseWrites(false);
    storeElsewhere("Load in 15:00\nDoors 19:00\nCurfew 23:00");
    QTest::keyClicks(field.textEdit(), "!");
    clock->advance(500ms);
    EXPECT_TRUE(runUntil([&] { return storedText() == "Load in 15:00\nDoors 19:00, sharp!!\nCurfew 23:00"; }))
        << storedText().toStdString();
}

TEST_F(TourTextTest, TypingIsTakenBackButNotWhatOthersWrote) {
    TourText lines = setTimes;
    lines.hasLines = true;
    const auto pause = [this](const QString &stored) {
        clock->advance(500ms);
        EXPECT_TRUE(runUntil([&] { return storedText() == stored; })) << storedText().toStdString();
    };
    const auto open = [this](const TourText &text) {
        storeElsewhere("Doors 19:00");
        return std::make_unique<TourTextKeeper>(
            scope, tourId, text, [](const QString &) {}, nullptr);
    };
    const auto leave = [this](std::unique_ptr<TourTextKeeper> keeper) {
        keeper->takeBack();
        keeper.reset();
        resultOf(repository()->idle());
        return storedText();
    };

    auto keeper = open(setTimes);
    keeper->typed("Doors 2");
    EXPECT_EQ(leave(std::move(keeper)), "Doors 19:00");

    keeper = open(lines);
    keeper->typed("Doors 20:00");
    pause("Doors 20:00");
    storeElsewhere("Doors 20:00\nCurfew 23:00");
    keeper->typed("Doors 21:00\nCurfew 23:00");
    pause("Doors 21:00\nCurfew 23:00");
    keeper->typed("Doors");
    EXPECT_EQ(leave(std::move(keeper)), "Doors 19:00\nCurfew 23:00");

    keeper = open(setTimes);
    keeper->typed("Doors 2");
    storeElsewhere("Doors 18:00");
    pause("Doors 2");
    EXPECT_EQ(leave(std::move(keeper)), "Doors 18:00") << "which the typing had replaced";

    keeper = open(setTimes);
    keeper->typed("Doors 2");
    refuseWrites(true);
    keeper->store();
    keeper->takeBack();
    EXPECT_TRUE(runUntil([&] { return true; }));
    resultOf(repository()->idle());
    refuseWrites(false);
    EXPECT_EQ(leave(std::move(keeper)), "Doors 19:00") << "what the disk refused doesn't come back";
}

TEST_F(TourTextTest, WhatIsBeingTypedWhenTheSessionEndsIsStoredForItsUser) {
    auto field = std::make_unique<TourTextField>(scope, tourId, setTimes, TextFieldSpec{.lines = 3});
    field->show();
    field->activateWindow();
    field->textEdit()->setFocus();
    ASSERT_TRUE(runUntil([&] { return field->textEdit()->hasFocus(); }));
    QTest::keyClicks(field->textEdit(), "Come and see");
    resultOf(scope.notifier(authStateProvider).expire("over"));
    field.reset();
    resultOf(repository()->written());
    EXPECT_EQ(storedText(), "Come and see");
}

TEST_F(TourTextTest, NothingIsTypedOverATextThatIsNotHereYet) {
    const auto late = tourProvider("late");
    scope.provide(late, {});
    TourTextField field(scope, "late", setTimes, {});
    QTest::keyClicks(field.lineEdit(), "x");
    EXPECT_EQ(field.text(), "");
    scope.provide(late, AsyncValue<Shared<Tour>>::loaded(shared(setTimes.write(Tour{.id = "late"}, "21:00"))));
    runPending();
    EXPECT_EQ(field.text(), "21:00");
    QTest::keyClicks(field.lineEdit(), "!");
    EXPECT_NE(field.text(), "21:00");
}

TEST_F(TourTextTest, ATextControllerIsBoundToTheTour) {
    TextController controller;
    new TourTextKeeper(scope, tourId, setTimes, controller);
    storeElsewhere("<p>21:00</p>");
    EXPECT_EQ(controller.text(), "<p>21:00</p>");
    controller.setText("<p>22:00</p>");
    clock->advance(500ms);
    EXPECT_TRUE(runUntil([&] { return storedText() == "<p>22:00</p>"; }));
}

} // namespace
