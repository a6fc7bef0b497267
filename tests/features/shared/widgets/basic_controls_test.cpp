#include "core/theme/apply_theme.h"
#include "core/widgets/button.h"
#include "core/widgets/page_storage.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_control_tile.h"
#include "features/shared/widgets/app_date_picker.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/app_time_picker.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/expandable_section.h"
#include "features/shared/widgets/interactive_hover_builder.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QSignalSpy>
#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

TEST(AppControlTile, changesOnceForAClickAnywhere) {
    AppControlTile tile("Include promoters", false, "They answer for several venues.");
    tile.resize(400, 40);
    tile.show();
    const QSignalSpy changes(&tile, &AppControlTile::changed);
    QTest::mouseClick(tile.findChild<TextLabel *>(), Qt::LeftButton);
    EXPECT_TRUE(tile.value());
    QTest::mouseClick(tile.findChild<QCheckBox *>(), Qt::LeftButton, {}, {9, 9});
    EXPECT_FALSE(tile.value());
    EXPECT_EQ(changes.count(), 2);

    tile.setEnabled(false);
    QTest::mouseClick(tile.findChild<TextLabel *>(), Qt::LeftButton);
    QTest::mouseClick(tile.findChild<QCheckBox *>(), Qt::LeftButton, {}, {9, 9});
    EXPECT_FALSE(tile.value());
}

TEST(AppTapArea, leavesClicksToTheControlsInside) {
    auto *inner = new Button("Delete");
    AppTapArea area(inner);
    const QSignalSpy taps(&area, &AppTapArea::clicked), deletions(inner, &Button::clicked);
    area.show();
    QTest::mouseClick(inner, Qt::LeftButton);
    EXPECT_EQ(deletions.count(), 1);
    EXPECT_EQ(taps.count(), 0);
    QTest::keyClick(&area, Qt::Key_Return);
    QTest::keyClick(&area, Qt::Key_Space);
    EXPECT_EQ(taps.count(), 2);
}

TEST(ExpandableSection, isFoundAsItWasLeftOnItsPage) {
    QWidget window;
    auto *page = new QWidget(&window), *other = new QWidget(&window);
    markAsPage(page);
    markAsPage(other);
    ExpandableSectionController controller;
    controller.expand(); // nothing to open yet
    const auto open = [&](QWidget *on, const QString &key = {}) {
        auto *section = new ExpandableSection(
            {.title = "Payment", .child = new QWidget, .storageKey = key, .controller = &controller}, on);
        section->ensurePolished();
        return section;
    };
    auto *first = open(page);
    EXPECT_FALSE(first->isExpanded());
    controller.expand();
    controller.expand();
    EXPECT_TRUE(first->isExpanded());
    delete first;
    EXPECT_TRUE(open(page)->isExpanded());
    EXPECT_FALSE(open(page, "payment of July")->isExpanded());
    EXPECT_FALSE(open(other)->isExpanded());
}

TEST(ExpandableSection, isFoundAsItWasLeftInsideAScrollArea) {
    QWidget page;
    markAsPage(&page);
    page.show();
    const auto open = [&page] { // measured before it lies on the page
        auto *section = new ExpandableSection({.title = "Payment", .child = new QWidget});
        auto *view = new QScrollArea;
        view->setWidget(section);
        view->sizeHint();
        view->setParent(&page);
        view->show();
        return section;
    };
    open()->expand();
    EXPECT_TRUE(open()->isExpanded());
}

TEST(ExpandableSection, showsALongSubtitleWholeWhereThereIsLittleRoom) {
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    column->addWidget(new ExpandableSection({.title = "Payment",
                                             .subtitle = "What is due, when it is due, and how the venue pays it.",
                                             .child = new QWidget}));
    column->addStretch();
    page.resize(240, 600);
    page.show();
    runPending();
    const auto labels = page.findChildren<TextLabel *>();
    ASSERT_EQ(labels.size(), 2);
    for (const TextLabel *label : labels) EXPECT_EQ(label->height(), label->heightForWidth(label->width()));
}

TEST(InteractiveHoverBuilder, isNoLongerPressedWhenThePointerHasLeft) {
    QWidget view;
    view.resize(50, 50);
    std::pair<bool, bool> state;
    new InteractiveHoverBuilder(&view, [&](bool hovered, bool pressed) { state = {hovered, pressed}; });
    QTest::mousePress(&view, Qt::LeftButton);
    EXPECT_TRUE(state.second);
    QTest::mouseMove(&view, {20, 20});
    EXPECT_TRUE(state.second);
    QMouseEvent out(QEvent::MouseMove, QPointF(200, 20), view.mapToGlobal(QPointF(200, 20)), Qt::NoButton,
                    Qt::LeftButton, {});
    QApplication::sendEvent(&view, &out);
    EXPECT_EQ(state, std::pair(false, false));
}

TEST(InteractiveHoverBuilder, comesToRestWhenThePointerLeavesWhilePressing) {
    QWidget view;
    QList<std::pair<bool, bool>> states;
    new InteractiveHoverBuilder(&view, [&](bool hovered, bool pressed) { states << std::pair(hovered, pressed); });
    QEnterEvent enter({5, 5}, {5, 5}, {5, 5});
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(&view, &enter);
    EXPECT_TRUE(view.graphicsEffect()->isEnabled());
    QTest::mousePress(&view, Qt::LeftButton);
    QCoreApplication::sendEvent(&view, &leave);
    EXPECT_EQ(states, (QList<std::pair<bool, bool>>{{true, false}, {true, true}, {false, false}}));
    EXPECT_FALSE(view.graphicsEffect()->isEnabled());
}

TEST(AppDatePicker, givesTheDaysOnlyOnOk) {
    QWidget window;
    window.resize(500, 500);
    window.show();
    const auto answerOf = [&](const QString &label) {
        const auto answer = AppDatePicker::pickDate(&window, {.initialDate = QDate(2026, 3, 9)});
        findShown<Button>(window, label)->click();
        return resultOf(answer);
    };
    EXPECT_EQ(answerOf("OK"), QList{QDate(2026, 3, 9)});
    EXPECT_EQ(answerOf("CANCEL"), std::nullopt);

    const auto typed = AppDatePicker::pickDate(&window, {.initialDate = QDate(2026, 3, 9)});
    for (const Qt::Key key : {Qt::Key_Right, Qt::Key_Return}) QTest::keyClick(window.focusWidget(), key);
    EXPECT_FALSE(typed.ready()) << "the first Enter picks the day";
    QTest::keyClick(window.focusWidget(), Qt::Key_Return);
    EXPECT_EQ(resultOf(typed), QList{QDate(2026, 3, 10)});

    const auto framed = AppDatePicker::pickDate(&window, {.initialDate = QDate(2026, 3, 9)});
    QTest::keyClick(window.focusWidget(), Qt::Key_Right);
    findShown<Button>(window, "OK")->click();
    EXPECT_EQ(resultOf(framed), QList{QDate(2026, 3, 10)});

    const auto looked = AppDatePicker::pickDate(&window, {.initialDate = QDate(2026, 3, 9)});
    QTest::keyClick(window.focusWidget(), Qt::Key_Right);
    findShown<Button>(window, "Next month")->click();
    findShown<Button>(window, "OK")->click();
    EXPECT_EQ(resultOf(looked), QList{QDate(2026, 3, 10)});

    const auto range = AppDatePicker::pickDate(&window, {.rangeMode = true, .today = QDate(2026, 3, 9)});
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Down, Qt::Key_Return}) QTest::keyClick(window.focusWidget(), key);
    EXPECT_FALSE(range.ready()) << "these pick its ends";
    QTest::keyClick(window.focusWidget(), Qt::Key_Return);
    EXPECT_EQ(resultOf(range), (QList{QDate(2026, 3, 9), QDate(2026, 3, 16)}));

    window.resize(1000, 700);
    for (const QSize size : {QSize(325, 325), QSize(500, 480), QSize(325, 430)}) {
        const auto open = AppDatePicker::pickDate(&window, {.initialDate = QDate(2026, 3, 9), .size = size});
        const auto *frame = window.findChild<CustomAppDialog *>()->findChild<Card *>();
        EXPECT_EQ(frame->width(), size.width());
        EXPECT_NEAR(frame->height(), size.height(), 6);
        findShown<Button>(window, "CANCEL")->click();
        runPending();
    }
}

TEST(AppDatePicker, hasItsButtonsInReachWithTextsTwiceAsLarge) {
    AppTheme theme = AppTheme::light();
    theme.textScale = 2;
    applyTheme(theme);
    QWidget window;
    window.show();
    for (const QSize size : {QSize(800, 450), QSize(400, 600)}) {
        window.resize(size);
        (void)AppDatePicker::pickDate(&window, {.initialDate = QDate(2026, 9, 9)});
        runPending();
        screenshot("calendar-large", window, {size});
        for (const char *name : {"Next month", "CANCEL", "OK"})
            EXPECT_TRUE(isInReach(*findShown<Button>(window, name))) << name << " in " << size.width();
        findShown<Button>(window, "CANCEL")->click();
        (void)AppTimePicker::pickTime(&window, QTime(12, 30));
        runPending();
        EXPECT_TRUE(isInReach(*findShown<Button>(window, "OK"))) << "of the time in " << size.width();
        findShown<Button>(window, "CANCEL")->click();
        runPending();
    }
    applyTheme(AppTheme::light());
}

} // namespace
