#include "features/shows/presentation/stage_plot_page.h"

#include "core/widgets/lazy_rows.h"
#include "features/shared/widgets/dropdown_field.h"
#include "features/shows/show_fixture.h"
#include "features/shows/widgets/stage_canvas.h"

using namespace std::chrono_literals;

namespace {

const QList<QSize> sizes{{1160, 1000}, {400, 1400}};

class StagePlotPageTest : public ShowFixture {
protected:
    void openStage() {
        prepare([](ShowSchedule &show) {
            const auto piece = [&show](EquipmentType type, double x, double y, const QString &label, qint64 channel) {
                show.stagePlotItems << shared(
                    StagePlotItem{.type = type, .x = x, .y = y, .label = label, .channelNumber = channel});
                show.inputList << shared(InputListChannel{.channelNumber = channel,
                                                          .instrument = label,
                                                          .artist = channel < 3 ? "Noah" : "Clara",
                                                          .micOrDI = "Dynamic"});
            };
            piece(EquipmentType::Drum, 0.5, 0.2, "Drums", 1);
            piece(EquipmentType::BassAmp, 0.2, 0.35, "Bass", 2);
            piece(EquipmentType::VocalMic, 0.5, 0.8, "Vocals", 3);
        });
        page = showPage(new StagePlotPage(scope, opened()));
        stage = findShown<StageCanvas>(window);
    }
    QPoint middleOf(const StagePlotItem &piece) {
        return {int(piece.x * stage->width()), int(piece.y * (stage->height() - scaled(26)))};
    }
    void sendMove(QPoint to) { // with the button held
        QMouseEvent move(QEvent::MouseMove, to, stage->mapToGlobal(to), Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(stage, &move);
    }
    const StagePlotItem &piece(int place) { return *stored().stagePlotItems[place]; }
    StagePlotPage *page = nullptr;
    StageCanvas *stage = nullptr;
};

TEST_F(StagePlotPageTest, PiecesAreDraggedAndStayOnTheStage) {
    openStage();
    const QPoint bass = middleOf(piece(1));
    QTest::mousePress(stage, Qt::LeftButton, {}, bass);
    sendMove(bass + QPoint(60, 40));
    sendMove(QPoint(-400, bass.y()));
    QTest::mouseRelease(stage, Qt::LeftButton, {}, QPoint(-400, bass.y()));
    ASSERT_TRUE(runUntil([this] { return piece(1).x < 0.2; }));
    EXPECT_GT(piece(1).x, 0);
    EXPECT_NEAR(piece(1).y, 0.35, 0.01);
    EXPECT_EQ(piece(0).x, 0.5);
}

TEST_F(StagePlotPageTest, AllInputsAreSeenWhenTheWindowHasGrown) {
    openStage();
    const auto *inputs = page->findChild<LazyRows *>();
    for (const int width : {960, 1850}) { // beside the stage: two lines for each, then one
        window.resize(width, 900);
        runPending();
        for (int place = 1; place < 3; ++place)
            EXPECT_EQ(inputs->boxOf(place).height(), inputs->boxOf(0).height()) << width;
        EXPECT_GE(inputs->height(), inputs->boxOf(inputs->count() - 1).bottom()) << width;
    }
}

TEST_F(StagePlotPageTest, TheKeyboardDoesEverything) {
    openStage();
    screenshot("stage_plot", window, sizes);
    stage->setFocus(Qt::TabFocusReason);
    QTest::keyClick(stage, Qt::Key_Tab);
    EXPECT_EQ(stage->accessibleName(), "Stage: Bass");
    runPending();
    screenshot("stage_plot_chosen", window, sizes);
    QTest::keyClick(stage, Qt::Key_Right, Qt::ShiftModifier);
    QTest::keyClick(stage, Qt::Key_R, Qt::ShiftModifier);
    clock->advance(500ms);
    ASSERT_TRUE(runUntil([this] { return piece(1).rotation == 345; }));
    EXPECT_NEAR(piece(1).x, 0.3, 1e-6);

    QTest::keyClick(stage, Qt::Key_Return);
    QTest::keyClicks(window.focusWidget(), "Double bass");
    QTest::keyClick(window.focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(window.focusWidget(), findShown<DropdownField>(window));
    QTest::keyClick(window.focusWidget(), Qt::Key_Backtab);
    QTest::keyClick(window.focusWidget(), Qt::Key_Return);
    EXPECT_EQ(window.focusWidget(), stage);
    ASSERT_TRUE(runUntil([this] { return piece(1).label == "Double bass"; }));
    QTest::keyClick(stage, Qt::Key_Delete);
    ASSERT_TRUE(runUntil([this] { return stored().stagePlotItems.size() == 2 && button("Undo"); }));
    press("Undo");
    ASSERT_TRUE(runUntil([this] { return stored().stagePlotItems.size() == 3; }));
}

TEST_F(StagePlotPageTest, ANewPieceIsChosenAndLinked) {
    openStage();
    press("Add Equipment");
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    menu->actions()[int(EquipmentType::Monitor)]->trigger();
    menu->close();
    ASSERT_TRUE(runUntil([this] { return stored().stagePlotItems.size() == 4 && !stage->chosen().isEmpty(); }));
    EXPECT_EQ(piece(3).type, EquipmentType::Monitor);
    auto *channel = findShown<DropdownField>(window);
    channel->click();
    QTest::keyClick(channel, Qt::Key_Down);
    QTest::keyClick(channel, Qt::Key_Down);
    QTest::keyClick(channel, Qt::Key_Return);
    ASSERT_TRUE(runUntil([this] { return piece(3).channelNumber.has_value(); }));
    runPending();
    screenshot("stage_plot_new", window, sizes);
}

} // namespace
