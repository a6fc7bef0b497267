#include "features/shared/widgets/read_only_guard.h"

#include <QDialog>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScrollBar>
#include <QTest>
#include <QVBoxLayout>
#include <gtest/gtest.h>

namespace {

class ClickCounter : public QWidget {
public:
    int clicks = 0;

protected:
    void mousePressEvent(QMouseEvent *) override { ++clicks; }
};

// A tappable card with a field in front, a guarded button and a field behind it.
struct GuardedButton : testing::Test {
    GuardedButton() {
        auto *layout = new QVBoxLayout(&card);
        for (QWidget *widget : std::initializer_list<QWidget *>{before, guard, after}) layout->addWidget(widget);
        QObject::connect(button, &QPushButton::clicked, [this] { ++presses; });
        card.show();
        card.activateWindow();
        before->setFocus();
        QCoreApplication::processEvents();
    }
    ClickCounter card;
    QLineEdit *before = new QLineEdit, *after = new QLineEdit;
    QPushButton *button = new QPushButton("&Delete");
    ReadOnlyGuard *guard = new ReadOnlyGuard(button);
    int presses = 0;
};

TEST_F(GuardedButton, WorksWhileEditingIsAllowed) {
    QTest::keyClick(before, Qt::Key_Tab);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
    QTest::mouseClick(card.windowHandle(), Qt::LeftButton, {}, guard->geometry().center());
    EXPECT_EQ(presses, 2);
}

TEST_F(GuardedButton, TakesNoClickWhileReadOnlyAndHidesWhatLiesBehind) {
    guard->setReadOnly(true);
    QTest::mouseClick(card.windowHandle(), Qt::LeftButton, {}, guard->geometry().center());
    EXPECT_EQ(presses, 0);
    EXPECT_EQ(card.clicks, 0);
    EXPECT_EQ(guard->cursor().shape(), Qt::ArrowCursor);
    EXPECT_TRUE(button->isEnabled());
}

TEST_F(GuardedButton, IsSkippedByTabAndDeafToKeysWhileReadOnly) {
    guard->setReadOnly(true);
    QTest::keyClick(before, Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), after);
    button->setFocus();
    for (const auto key : {Qt::Key_Space, Qt::Key_Return}) QTest::keyClick(button, key);
    QTest::keyClick(&card, Qt::Key_D, Qt::AltModifier);
    EXPECT_EQ(presses, 0);
    QTest::keyClick(button, Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), after);
}

TEST_F(GuardedButton, WhoTypesWhenItBecomesReadOnlyDoesNotGoOnInTheNextField) {
    auto *field = new QLineEdit;
    ReadOnlyGuard typing(field);
    static_cast<QVBoxLayout *>(card.layout())->insertWidget(0, &typing);
    field->setFocus();
    QTest::keyClicks(QApplication::focusWidget(), "Van");
    typing.setReadOnly(true);
    QTest::keyClicks(QApplication::focusWidget(), " at nine");
    EXPECT_EQ(field->text() + before->text() + after->text(), "Van");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), before);
}

TEST_F(GuardedButton, GivesUpTheFocusWhenItBecomesReadOnlyAndWorksAgainAfterwards) {
    button->setFocus();
    guard->setReadOnly(true);
    EXPECT_FALSE(qobject_cast<QPushButton *>(QApplication::focusWidget())) << "a key would press it";
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_EQ(QApplication::focusWidget(), after);
    guard->setReadOnly(false);
    button->setFocus();
    QTest::keyClick(button, Qt::Key_Space);
    EXPECT_EQ(presses, 1);
}

TEST(ReadOnlyGuard, HoldsControlsThatAreAddedLater) {
    QWidget page;
    auto *form = new QWidget;
    new QVBoxLayout(form);
    auto *guard = new ReadOnlyGuard(form, true, &page);
    auto *field = new QLineEdit;
    form->layout()->addWidget(field);
    page.show();
    EXPECT_EQ(field->focusPolicy(), Qt::NoFocus);
    QTest::keyClicks(field, "x");
    EXPECT_EQ(field->text(), "");
    guard->setReadOnly(false);
    EXPECT_EQ(field->focusPolicy(), QLineEdit().focusPolicy());
}

TEST(ReadOnlyGuard, KeepsAnOuterGuardsHoldWhenTheInnerOneLetsGo) {
    auto *button = new QPushButton;
    auto *inner = new ReadOnlyGuard(button, true);
    ReadOnlyGuard outer(inner, true);
    inner->setReadOnly(false);
    EXPECT_EQ(button->focusPolicy(), Qt::NoFocus);
    outer.setReadOnly(false);
    EXPECT_EQ(button->focusPolicy(), Qt::StrongFocus);
}

TEST(ReadOnlyGuard, EnterInADialogDoesNotPressAGuardedButton) {
    QDialog dialog;
    auto *layout = new QVBoxLayout(&dialog);
    auto *name = new QLineEdit;
    auto *save = new QPushButton("Save");
    auto *guard = new ReadOnlyGuard(save);
    layout->addWidget(name);
    layout->addWidget(guard);
    save->setDefault(true);
    int saved = 0;
    QObject::connect(save, &QPushButton::clicked, [&saved] { ++saved; });
    dialog.show();
    guard->setReadOnly(true);
    QTest::keyClick(name, Qt::Key_Return);
    EXPECT_EQ(saved, 0);
    guard->setReadOnly(false);
    QTest::keyClick(name, Qt::Key_Return);
    EXPECT_EQ(saved, 1);
}

TEST(ReadOnlyGuard, LongTextStillScrolls) {
    auto *text = new QPlainTextEdit(QString("line\n").repeated(200));
    ReadOnlyGuard guard(text, true);
    guard.resize(200, 100);
    guard.show();
    const QPointF middle = guard.rect().center();
    QWheelEvent wheel(middle, guard.mapToGlobal(middle), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(&guard, &wheel);
    EXPECT_GT(text->verticalScrollBar()->value(), 0);
}

} // namespace
