// What a screen reader is told of the controls that Qt doesn't know.
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/text_label.h"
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
}

} // namespace
