// What a screen reader is told of the controls that Qt doesn't know.
#include "core/widgets/accessible_role.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "support/dialog_fixture.h"

#include <QAccessible>
#include <QBoxLayout>

namespace {

struct ScreenReaderTest : DialogFixture {
    // "Dialog: Log Out?"
    QStringList told(QAccessible::Role role) const {
        QStringList names;
        for (QWidget *each : window.findChildren<QWidget *>()) {
            const QAccessibleInterface *heard = QAccessible::queryAccessibleInterface(each);
            if (heard->role() == role && each->isVisible()) names << heard->text(QAccessible::Name);
        }
        return names;
    }
};

TEST_F(ScreenReaderTest, DialogsMessagesAndCardsAreCalledByWhatTheySay) {
    auto *card = new Card({}, &window);
    auto *row = new QHBoxLayout(card);
    row->addWidget(new TextLabel("Blue Room"));
    row->addWidget(new Button("Email Venue"));
    row->addWidget(new Button("Remove"));
    card->show();
    EXPECT_EQ(told(QAccessible::Grouping), QStringList("Blue Room"));

    auto *undo = new Button("Undone", {}, &window);
    auto *last = new Button("Last", {}, &window);
    undo->show();
    last->show();
    undo->setFocus();
    showSnackBar({.text = "Venue removed", .action = "Undo", .context = &window});
    EXPECT_EQ(told(QAccessible::Notification), QStringList("Venue removed"));
    EXPECT_EQ(undo->nextInFocusChain()->property("text"), "Undo") << "before he has come to it, it would be gone";

    const auto answer = CustomAppDialog::show<bool>(&window, {.title = "Log Out?"},
                                                    [](auto) { return new TextLabel("You can come back."); });
    EXPECT_EQ(told(QAccessible::Dialog), QStringList("Log Out?"));
    EXPECT_EQ(told(QAccessible::Grouping), QStringList("Blue Room")) << "the frame of the dialog is called the same";
}

TEST_F(ScreenReaderTest, AGroupIsLeftOutWhereItsOnlyControlSaysTheSame) {
    auto *card = new Card({}, &window);
    (new QVBoxLayout(card))->addWidget(new AppTapArea(new TextLabel("Blue Room")));
    card->show();
    EXPECT_EQ(told(QAccessible::Grouping), QStringList());
    EXPECT_EQ(told(QAccessible::Button), QStringList("Blue Room"));
}

TEST_F(ScreenReaderTest, ARoleHoldsAlsoForWhatHadItsNameBefore) {
    auto *handle = new QWidget(&window);
    handle->setAccessibleName("Move day 1");
    EXPECT_EQ(QAccessible::queryAccessibleInterface(handle)->role(), QAccessible::Client);
    setAccessibleRole(handle, QAccessible::Button);
    handle->show();
    EXPECT_EQ(told(QAccessible::Button), QStringList("Move day 1"));
}

TEST_F(ScreenReaderTest, AQuestionIsToldWithItsDialog) {
    const auto answer = showConfirmationDialog(&window, "Remove Venue?", "Blue Room is in no other tour.", "Remove");
    for (QWidget *each : window.findChildren<QWidget *>()) {
        const QAccessibleInterface *heard = QAccessible::queryAccessibleInterface(each);
        if (heard->role() == QAccessible::Dialog)
            EXPECT_EQ(heard->text(QAccessible::Description), "Blue Room is in no other tour.");
    }
    EXPECT_EQ(told(QAccessible::Dialog), QStringList("Remove Venue?"));
}

} // namespace
