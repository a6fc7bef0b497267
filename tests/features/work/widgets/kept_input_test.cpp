#include "features/work/widgets/kept_input.h"

#include "support/dialog_fixture.h"

using namespace local_service;
using namespace std::chrono_literals;

namespace {

class KeptInputTest : public DialogFixture {
protected:
    KeptInputTest() { signIn(ownerEmail); }

    void open(const QString &form = "hall", const QString &phone = {}) { // with "Save" and "Cancel"
        const AppDialogOptions options{.badge = AppIcon::contactBook, .title = "Edit Contact", .maxWidth = 420};
        (void)CustomAppDialog::show<bool>(&window, options, [&](auto close) {
            auto *content = new QWidget;
            auto *column = new QVBoxLayout(content);
            auto *number = new TextField({.label = "Phone Number", .text = phone});
            auto *notes = new TextField({.label = "Notes", .lines = 4});
            column->addWidget(number);
            column->addWidget(notes);
            for (const char *way : {"Cancel", "Save"}) {
                auto *button = new Button(way, {.kind = ButtonKind::filled});
                QObject::connect(button, &Button::clicked, content, [close] { close(true); });
                column->addWidget(button);
            }
            keepInput(scope, close, content, form, {number, notes});
            return content;
        });
        runPending();
    }
    void endProgram() {
        CustomAppDialog::closeAll(&window);
        runPending();
    }
    QString phone() { return findShown<QLineEdit>(window, "Phone Number")->text(); }
    QString notes() { return findShown<QTextEdit>(window, "Notes")->toPlainText(); }
    const JsonObject &onDisk() {
        return std::static_pointer_cast<FakeKeyValueStore>(scope.read(localBoxesProvider)->open("unsaved_work"))
            ->stored;
    }
};

TEST_F(KeptInputTest, IsThereAgainUntilItIsSavedOrGivenUp) {
    for (const QString &way : {"Save", "Cancel", "Close dialog"}) {
        open();
        EXPECT_FALSE(button("Discard Changes"));
        type("Notes", "Ask for Sam,");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTest::keyClicks(QApplication::focusWidget(), "not before noon");
        endProgram();
        open();
        EXPECT_EQ(notes(), "Ask for Sam,\nnot before noon") << way.toStdString();
        EXPECT_TRUE(button("Discard Changes"));
        press(way);
        EXPECT_FALSE(button("Discard Changes")) << "there is nothing left of them";
        open();
        EXPECT_EQ(notes(), "") << way.toStdString();
        endProgram();
        EXPECT_TRUE(onDisk().isEmpty());
    }
}

TEST_F(KeptInputTest, IsOnDiskWhenTheProgramIsKilled) {
    open();
    type("Notes", "Ask for Sam");
    clock->advance(1s);
    runPending();
    EXPECT_TRUE(Json(onDisk()).toUtf8().contains("Ask for Sam"));
    type("Notes", "");
    clock->advance(1s);
    runPending();
    EXPECT_TRUE(onDisk().isEmpty()) << "he has taken it back";
}

TEST_F(KeptInputTest, IsShownToNobodyElseAndInNoOtherForm) {
    open();
    type("Notes", "Ask for Sam");
    endProgram();
    open("club");
    EXPECT_EQ(notes(), "");
    endProgram();
    signIn(secondOwnerEmail);
    open();
    EXPECT_EQ(notes(), "");
    press("Cancel");
    signIn(ownerEmail);
    open();
    EXPECT_EQ(notes(), "Ask for Sam");
}

TEST_F(KeptInputTest, TheLastWordsBeforeASignOutAreKept) {
    open();
    type("Notes", "Ask for Sam");
    scope.listen(signedInUserIdProvider, &window, [this](auto &&...) { CustomAppDialog::closeAll(&window); });
    resultOf(scope.notifier(authStateProvider).logout());
    runPending();
    EXPECT_FALSE(button("Save"));
    signIn(ownerEmail);
    open();
    EXPECT_EQ(notes(), "Ask for Sam");
}

TEST_F(KeptInputTest, TellsOfNewsThatItWouldReplace) {
    open();
    type("Phone Number", "0113 496 0000");
    type("Notes", "Ask for Sam");
    endProgram();
    open("hall", "0113 496 0111");
    EXPECT_EQ(phone(), "0113 496 0000");
    EXPECT_TRUE(says("Changed elsewhere since: Phone Number."));
    screenshot("kept-input", window, dialogSizes);
    press("Discard Changes");
    EXPECT_EQ(phone(), "0113 496 0111");
    EXPECT_EQ(notes(), "");
}

} // namespace
