#include "core/theme/apply_theme.h"
#include "core/widgets/button.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/hold_to_confirm_button.h"
#include "features/shared/widgets/status_dialogs.h"
#include "features/shared/widgets/toasts.h"
#include "support/run_loop.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

class QuestionDialogsTest : public testing::Test {
protected:
    QuestionDialogsTest() {
        window.resize(1000, 600);
        showActive(window);
    }
    Button *button(const QString &label) { return findShown<Button>(window, label); }
    void pressEnter() {
        QTest::qWait(2 * QApplication::doubleClickInterval()); // else it's a second Enter
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    }
    QStringList labels() {
        QStringList labels;
        for (auto *each : window.findChildren<Button *>())
            if (each->isVisible() && !each->text().isEmpty()) labels << each->text();
        return labels;
    }
    QWidget window;
};

TEST_F(QuestionDialogsTest, enterConfirmsOnlyWhatDestroysNothing) {
    const auto harmless = showConfirmationDialog(&window, "Restore Artist?", "They will reappear.", "Restore");
    pressEnter();
    EXPECT_TRUE(resultOf(harmless));

    for (const auto &[title, options] :
         std::map<QString, ConfirmationOptions>{{"Delete Tour?", {.isDestructive = true}}, {"Log Out?", {}}}) {
        const auto dangerous = showConfirmationDialog(&window, title, "Are you sure?", "Yes", options);
        pressEnter();
        EXPECT_FALSE(resultOf(dangerous)) << title.toStdString();
    }
    const auto meant =
        showConfirmationDialog(&window, "Delete Tour?", "Are you sure?", "Delete", {.isDestructive = true});
    button("Delete")->click();
    EXPECT_TRUE(resultOf(meant));
}

TEST_F(QuestionDialogsTest, holdingConfirmsAfterTwoSecondsAndNotBefore) {
    const auto answer = showConfirmationDialog(&window, "Remove All?", "Are you sure?", "Remove",
                                               {.isDestructive = true, .requireHold = true});
    auto *hold = window.findChild<HoldToConfirmButton *>();
    auto *progress = hold->findChild<QVariantAnimation *>();
    EXPECT_EQ(hold->text(), "Hold to Remove");
    const auto hintShown = [&] {
        return std::ranges::any_of(window.findChildren<QLabel *>(),
                                   [](QLabel *label) { return label->text().startsWith("Please press and hold"); });
    };

    QTest::mousePress(hold, Qt::LeftButton);
    progress->setCurrentTime(1900);
    QTest::mouseRelease(hold, Qt::LeftButton);
    EXPECT_FALSE(answer.ready());
    EXPECT_FALSE(hintShown());

    progress->setCurrentTime(0);
    QTest::mousePress(hold, Qt::LeftButton);
    progress->setCurrentTime(500);
    QTest::mouseMove(hold, {-20, 10}); // a drag
    QTest::mouseRelease(hold, Qt::LeftButton, {}, {-20, 10});
    EXPECT_FALSE(hintShown());

    QTest::mousePress(hold, Qt::LeftButton);
    QTest::mouseRelease(hold, Qt::LeftButton);
    EXPECT_TRUE(hintShown());

    hideSnackBars(&window);
    runPending();
    QTest::keyPress(hold, Qt::Key_Space);
    progress->setCurrentTime(1000);
    for (int repeat = 0; repeat < 3; ++repeat) { // as they come from a keyboard whose repeats aren't marked
        QTest::keyRelease(hold, Qt::Key_Space);
        QTest::keyPress(hold, Qt::Key_Space);
    }
    EXPECT_FALSE(hintShown());
    EXPECT_GE(progress->currentTime(), 1000);
    progress->setCurrentTime(2000);
    EXPECT_TRUE(resultOf(answer));
}

TEST_F(QuestionDialogsTest, answersAreReadableWithTextsTwiceAsLarge) {
    AppTheme theme = AppTheme::light();
    theme.textScale = 2;
    applyTheme(theme);
    for (const int width : {400, 1000}) {
        window.resize(width, 700);
        for (const bool requireHold : {false, true}) {
            (void)showConfirmationDialog(&window, "Are You Sure?", "This cannot be undone.",
                                         requireHold ? "Delete Tour" : "Write Once More", {.requireHold = requireHold});
            runPending();
            for (QWidget *answer : window.findChildren<QAbstractButton *>()) {
                EXPECT_TRUE(isInReach(*answer)) << width;
                EXPECT_GE(answer->width(), answer->sizeHint().width()) << width;
            }
            screenshot(requireHold ? "confirm-hold-large" : "confirm-large", window, {{900, 600}, {400, 600}});
            CustomAppDialog::closeAll(&window);
            runPending();
        }
    }
    applyTheme(AppTheme::light());
}

TEST_F(QuestionDialogsTest, answersStandSideBySideWhereBothFit) {
    for (const int width : {400, 1000}) {
        window.resize(width, 700);
        (void)showConfirmationDialog(&window, "Restore Data?", "Are you sure?", "Yes, Overwrite && Restore");
        runPending();
        const Button *no = button("Cancel"), *yes = button("Yes, Overwrite && Restore");
        ASSERT_TRUE(no && yes);
        EXPECT_EQ(no->y(), yes->y()) << width;
        EXPECT_GE(yes->width(), yes->sizeHint().width()) << width;
        screenshot("confirm-long", window, {{900, 600}, {400, 600}});
        CustomAppDialog::closeAll(&window);
        runPending();
    }
}

TEST_F(QuestionDialogsTest, closingIsNotTheSameAsNo) {
    const auto contacted = [this](const QString &press) {
        const auto answer = showMarkAsContactedDialog(&window, "Harbour Hall");
        if (press.isEmpty())
            CustomAppDialog::closeAll(&window);
        else
            button(press)->click();
        return resultOf(answer);
    };
    EXPECT_EQ(contacted("Yes, Mark Contacted"), true);
    EXPECT_EQ(contacted("No"), false);
    EXPECT_EQ(contacted("No, keep as is"), std::nullopt);
    EXPECT_EQ(contacted(""), std::nullopt);

    const auto status = showMarkAsIssuedDialog(&window, "issued", "Invoice 7", DocumentKind::invoice);
    EXPECT_EQ(labels(), (QStringList{"Cancel", "Mark as Not Issued", "Mark as Paid"}));
    button("Cancel")->click();
    EXPECT_EQ(resultOf(status), IssuedStatusAction::cancel);
}

TEST_F(QuestionDialogsTest, pictures) {
    const QList<QSize> sizes{{900, 460}, {400, 600}};
    const auto picture = [&](const QString &name, const auto &) {
        screenshot(name, window, sizes);
        CustomAppDialog::closeAll(&window);
    };
    picture("confirm",
            showConfirmationDialog(
                &window, "Restore Artist?",
                "Are you sure you want to restore \"The Lanterns\"? They will reappear in your active artists list.",
                "Restore"));
    picture(
        "confirm-delete",
        showConfirmationDialog(&window, "Delete Tour?",
                               "Are you sure you want to permanently delete this tour? This action cannot be undone.",
                               "Delete", {.isDestructive = true}));
    const auto held = showConfirmationDialog(&window, "Remove All Venues?", "Are you sure?", "Remove",
                                             {.isDestructive = true, .requireHold = true});
    window.findChild<HoldToConfirmButton *>()->findChild<QVariantAnimation *>()->setCurrentTime(1200);
    picture("confirm-hold", held);
    picture("attachment", showAttachmentInfoDialog(&window, "Invoice", "Outlook"));
    picture("status", showMarkAsIssuedDialog(&window, "draft", "Invoice 2026-07", DocumentKind::invoice));
    picture("contacted", showMarkAsContactedDialog(&window, "Harbour Hall"));
}

} // namespace
