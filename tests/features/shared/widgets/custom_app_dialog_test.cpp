#include "features/shared/widgets/custom_app_dialog.h"

#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/text_field.h"
#include "features/shared/widgets/toasts.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

class CustomAppDialogTest : public testing::Test {
protected:
    CustomAppDialogTest() {
        auto *column = new QVBoxLayout(&window);
        column->addWidget(&behind);
        column->addWidget(&alsoBehind);
        column->addStretch();
        window.resize(1000, 700);
        showActive(window);
        behind.setFocus();
    }

    Task<std::optional<QString>> ask(AppDialogOptions options = {.title = "New Tour"}) {
        return CustomAppDialog::show<QString>(&behind, std::move(options), [this](auto close) {
            auto *content = new QWidget;
            auto *column = new QVBoxLayout(content);
            column->setSpacing(16);
            field = new TextField({.label = "Name"});
            save = new Button("Save");
            save->setDefault(true);
            column->addWidget(field);
            column->addWidget(save);
            QObject::connect(save, &Button::clicked, [this, close] { close(field->text()); });
            return content;
        });
    }
    static void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(QApplication::focusWidget(), key, modifiers);
    }

    void clickBeside() { QTest::mouseClick(window.childAt(5, 600), Qt::LeftButton, {}, {5, 600}); }

    AppWindow window;
    QLineEdit behind, alsoBehind;
    TextField *field = nullptr;
    Button *save = nullptr;
};

TEST_F(CustomAppDialogTest, enterGivesTheAnswerAndTheFocusGoesBack) {
    const auto answer = ask();
    QTest::keyClicks(QApplication::focusWidget(), "Autumn");
    EXPECT_EQ(behind.text(), "");
    EXPECT_FALSE(answer.ready());
    press(Qt::Key_Return);
    ASSERT_TRUE(answer.ready());
    EXPECT_EQ(answer.result(), "Autumn");
    EXPECT_TRUE(behind.hasFocus());
}

TEST_F(CustomAppDialogTest, whatIsOverBeforeItOpensIsNeverShown) {
    const auto answer = CustomAppDialog::show<QString>(&behind, {}, [](auto close) {
        auto *content = new QLineEdit;
        close("Autumn"); // as content does that waits for work which has just ended
        return content;
    });
    ASSERT_TRUE(answer.ready());
    EXPECT_EQ(answer.result(), "Autumn");
    EXPECT_FALSE(findShown<CustomAppDialog>(window));
    press(Qt::Key_A);
    EXPECT_EQ(behind.text(), "a");
}

TEST_F(CustomAppDialogTest, theTabKeyStopsAtControlsAlone) {
    const auto answer = ask();
    QList<QWidget *> stops;
    for (int i = 0; i < 3; ++i) {
        press(Qt::Key_Tab);
        stops << QApplication::focusWidget();
    }
    EXPECT_EQ(stops, QList<QWidget *>({save, window.findChild<IconButton *>(), field->lineEdit()}));
}

TEST_F(CustomAppDialogTest, closingGivesNoAnswer) {
    const std::map<QString, std::function<void()>> ways{
        {"Escape", [] { press(Qt::Key_Escape); }},
        {"beside it", [this] { clickBeside(); }},
        {"close button", [this] { window.findChild<IconButton *>()->click(); }},
        {"all closed", [this] { CustomAppDialog::closeAll(&window); }},
    };
    for (const auto &[name, close] : ways) {
        const auto answer = ask();
        close();
        ASSERT_TRUE(answer.ready()) << name.toStdString();
        EXPECT_EQ(answer.result(), std::nullopt);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

TEST_F(CustomAppDialogTest, theSecondClickDoesNotReachWhatLiesBelow) {
    const auto answer = ask();
    const QPoint place = save->mapTo(&window, save->rect().center());
    QPushButton trash("Delete", &window);
    trash.setGeometry(QRect(place - QPoint(50, 20), QSize(100, 40)));
    trash.lower();
    trash.show();
    int deleted = 0;
    QObject::connect(&trash, &QPushButton::clicked, [&deleted] { ++deleted; });
    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, place);
    EXPECT_TRUE(answer.ready());
    EXPECT_EQ(deleted, 0);
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, place - QPoint(40, 10));
    EXPECT_EQ(deleted, 1);
}

TEST_F(CustomAppDialogTest, whoOpensItWithADoubleClickCanType) {
    QPushButton create("Create", &window);
    create.setGeometry(10, 600, 100, 40);
    create.show();
    std::optional<Task<std::optional<QString>>> answer;
    QObject::connect(&create, &QPushButton::clicked, [&] { answer = ask({.fullScreen = true}); });
    QTest::mouseDClick(window.windowHandle(), Qt::LeftButton, {}, create.geometry().center());
    ASSERT_TRUE(answer);
    EXPECT_TRUE(field->lineEdit()->hasFocus());
}

TEST_F(CustomAppDialogTest, takesTheFocusBackThoughWhatHadItIsGone) {
    const auto answer = ask();
    TextField *const former = field;
    const auto above = ask();
    delete former;
    press(Qt::Key_Escape);
    EXPECT_TRUE(above.ready());
    press(Qt::Key_Escape);
    EXPECT_TRUE(answer.ready());
}

TEST_F(CustomAppDialogTest, theTabKeyGoesOnFromWhatHasTurnedGreyMeanwhile) {
    QLineEdit next(&window);
    next.show();
    alsoBehind.setFocus();
    const auto answer = ask();
    alsoBehind.setEnabled(false);
    press(Qt::Key_Escape);
    press(Qt::Key_Tab);
    EXPECT_TRUE(next.hasFocus());
}

TEST_F(CustomAppDialogTest, theTabKeyGoesOnWhereItWasThoughTheyOpenedWhileTheUserWasInAnotherWindow) {
    alsoBehind.setFocus();
    QWidget elsewhere;
    showActive(elsewhere);
    const auto lower = ask();
    const TextField *const below = field;
    const auto upper = ask();
    elsewhere.close();
    showActive(window);
    press(Qt::Key_Escape);
    EXPECT_TRUE(upper.ready());
    EXPECT_TRUE(below->lineEdit()->hasFocus());
    press(Qt::Key_Escape);
    EXPECT_TRUE(lower.ready());
    EXPECT_TRUE(alsoBehind.hasFocus());
}

TEST_F(CustomAppDialogTest, theSecondEnterOrSpaceIsNoAnswerButIsTyped) {
    Button edit("Edit", {}, &window);
    edit.show();
    std::optional<Task<std::optional<QString>>> answer;
    QObject::connect(&edit, &Button::clicked, [&] { answer = ask(); });
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Space}) {
        edit.setFocus();
        press(key);
        press(key); // in the field
        EXPECT_EQ(field->text(), key == Qt::Key_Space ? " " : "");
        save->setFocus();
        press(key);
        auto *notes = new QTextEdit(save->parentWidget());
        notes->show();
        notes->setFocus();
        press(key);
        EXPECT_EQ(notes->toPlainText(), key == Qt::Key_Space ? " " : "\n");
        field->setFocus();
        QTest::qWait(2 * QApplication::doubleClickInterval());
        EXPECT_FALSE(answer->ready());
        press(Qt::Key_Return);
        ASSERT_TRUE(answer->ready());
        QTest::qWait(2 * QApplication::doubleClickInterval());
    }
}

TEST_F(CustomAppDialogTest, aHeldEnterIsNoAnswerEither) {
    Button edit("Edit", {}, &window);
    edit.show();
    edit.setFocus();
    int submitted = 0;
    QObject::connect(&edit, &Button::clicked, [&] {
        (void)ask();
        QObject::connect(field, &TextField::submitted, [&] { ++submitted; });
    });
    QTest::keyPress(&edit, Qt::Key_Return);
    QTest::qWait(2 * QApplication::doubleClickInterval());
    QKeyEvent again(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
    QApplication::sendEvent(field->lineEdit(), &again);
    EXPECT_EQ(submitted, 0);
}

TEST_F(CustomAppDialogTest, aSecondEnterDoesNotOpenItAgain) {
    QPushButton edit("Edit", &window);
    edit.setAutoDefault(true); // Enter presses it
    edit.show();
    edit.setFocus();
    int opened = 0;
    QObject::connect(&edit, &QPushButton::clicked, [&] { ++opened, (void)ask(); });
    for (int i = 0; i < 3; ++i) press(Qt::Key_Return);
    EXPECT_EQ(opened, 1);
}

TEST_F(CustomAppDialogTest, staysWhenItMustBeAnswered) {
    const auto answer = ask({.showCloseButton = false, .barrierDismissible = false});
    press(Qt::Key_Escape);
    clickBeside();
    EXPECT_FALSE(answer.ready());
}

TEST_F(CustomAppDialogTest, keepsTheFocusAndTheKeysToItself) {
    int found = 0;
    const QShortcut search(QKeySequence("Ctrl+F"), &window, [&] { ++found; });
    const QShortcut back(QKeySequence::Back, &window, [&] { ++found; });
    const auto answer = ask();
    for (int i = 0; i < 5; ++i) {
        press(Qt::Key_Tab);
        EXPECT_TRUE(CustomAppDialog::around(QApplication::focusWidget()));
    }
    alsoBehind.setFocus(); // a page that has loaded at last
    EXPECT_FALSE(alsoBehind.hasFocus());
    press(Qt::Key_F, Qt::ControlModifier);
    press(Qt::Key_Back);
    EXPECT_EQ(found, 0);
    QKeyEvent shifted(QEvent::ShortcutOverride, Qt::Key_Ampersand, Qt::ControlModifier | Qt::ShiftModifier);
    shifted.ignore();
    QApplication::sendEvent(field->lineEdit(), &shifted);
    EXPECT_FALSE(shifted.isAccepted()) << "Qt itself finds out that this is Ctrl+Shift+7";
    press(Qt::Key_Escape);
    press(Qt::Key_F, Qt::ControlModifier);
    EXPECT_EQ(found, 1);
}

TEST_F(CustomAppDialogTest, goesWithItsWindowWhileAFieldHasTheFocus) {
    auto *other = new QWidget;
    showActive(*other);
    (void)CustomAppDialog::show<QString>(other, {.title = "New Tour"},
                                         [this](auto) { return field = new TextField({.label = "Name"}); });
    field->setFocus();
    EXPECT_TRUE(other->isAncestorOf(QApplication::focusWidget()));
    delete other;
}

TEST_F(CustomAppDialogTest, oneAboveAnotherClosesFirst) {
    const auto lower = ask(), upper = ask();
    press(Qt::Key_Escape);
    EXPECT_TRUE(upper.ready());
    EXPECT_FALSE(lower.ready());
    EXPECT_TRUE(CustomAppDialog::around(QApplication::focusWidget()));
    press(Qt::Key_Escape);
    EXPECT_TRUE(lower.ready());
    EXPECT_TRUE(behind.hasFocus());
}

TEST_F(CustomAppDialogTest, growsWithItsContentAndScrollsInALowWindow) {
    (void)ask();
    const auto *frame = window.findChild<Card *>();
    const int before = frame->height();
    field->setError("There is a tour of this name already.");
    QApplication::processEvents();
    EXPECT_GT(frame->height(), before);
    EXPECT_NEAR(frame->geometry().center().y(), window.rect().center().y(), 1);

    window.resize(400, 160);
    QApplication::processEvents();
    EXPECT_EQ(frame->geometry(), QRect(16, 16, 368, 128));
    EXPECT_TRUE(window.findChild<QScrollArea *>()->verticalScrollBar()->maximum() > 0);
}

TEST_F(CustomAppDialogTest, picture) {
    (void)ask();
    showSnackBar({.text = "Tour deleted", .action = "Undo", .context = &window});
    ToastHelper::showErrorToast(
        &window, "The web service can't be reached. Your changes are kept on this computer and sent later.");
    screenshot("dialog", window, {{1000, 600}, {400, 600}});
}

} // namespace
