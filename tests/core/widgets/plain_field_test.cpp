#include "core/widgets/text_field.h"
#include "support/run_loop.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

#include <random>

namespace {

struct Scene {
    QString text, selected, clipboard;
    int cursor;
    bool hasFocus, canUndo, canRedo;
    bool operator==(const Scene &) const = default;
};
void PrintTo(const Scene &scene, std::ostream *out) {
    *out << qUtf8Printable(QString("'%1', selected '%2', copied '%3', cursor %4, focus %5, undo %6, redo %7")
                               .arg(scene.text, scene.selected, scene.clipboard)
                               .arg(scene.cursor)
                               .arg(scene.hasFocus)
                               .arg(scene.canUndo)
                               .arg(scene.canRedo));
}

// Uses a field with the keyboard, the mouse, its menu and the clipboard. What comes next depends on the seed alone.
class Person {
public:
    Person(QWidget *field, QLineEdit *line, unsigned seed) : line(*line), isPlain(field == line), random(seed) {
        auto *column = new QVBoxLayout(&window);
        for (QWidget *each : QWidgetList{&before, field, &after}) column->addWidget(each);
        window.resize(1500, 200); // room for all that is typed
        showActive(window);
        line->setFocus();
        QGuiApplication::clipboard()->setText("Leeds");
    }

    QString step() { // says what he did
        if (!line.hasFocus()) return comeBack();
        using Step = QString (Person::*)();
        return (this->*any<Step>({&Person::type, &Person::type, &Person::moveCursor, &Person::pressKeys, &Person::click,
                                  &Person::select, &Person::useMenu, &Person::useMenu, &Person::copyElsewhere,
                                  &Person::drop, &Person::leave}))();
    }
    Scene scene() const {
        return {line.text(),           line.selectedText(), QGuiApplication::clipboard()->text(),
                line.cursorPosition(), line.hasFocus(),     line.isUndoAvailable(),
                line.isRedoAvailable()};
    }

private:
    int upTo(qsizetype most) { return int(random() % unsigned(most + 1)); }
    template<class T> T any(const QList<T> &choices) { return choices[upTo(choices.size() - 1)]; }

    QString type() {
        if (line.text().size() > 60) line.selectAll();
        const QString typed = any<QString>({"a", "12", " ", "Main "});
        QTest::keyClicks(&line, typed);
        return "types " + typed;
    }
    QString moveCursor() {
        const auto key = any<Qt::Key>({Qt::Key_Left, Qt::Key_Right, Qt::Key_Home, Qt::Key_End});
        const auto held = any<Qt::KeyboardModifiers>(
            {Qt::NoModifier, Qt::ShiftModifier, Qt::ControlModifier, Qt::ControlModifier | Qt::ShiftModifier});
        QTest::keyClick(&line, key, held);
        return QKeySequence(key | held).toString();
    }
    QString pressKeys() {
        const QKeySequence keys =
            any<QKeySequence>({QKeySequence::SelectAll, QKeySequence::Copy, QKeySequence::Cut, QKeySequence::Paste,
                               QKeySequence::Undo, QKeySequence::Redo, QKeySequence::Delete, Qt::Key_Backspace});
        const auto press = [&] { QTest::keySequence(&line, keys); };
        keys == QKeySequence::Paste ? paste(press) : press();
        return keys.toString();
    }

    QPoint placeOf(int letter) const {
        QPoint place(0, line.height() / 2);
        while (line.cursorPositionAt(place) < letter) ++place.rx();
        return place;
    }
    QString click() {
        const int letter = upTo(line.text().size()), clicks = 1 + upTo(2);
        const QPoint place = placeOf(letter);
        QTest::mouseClick(&line, Qt::LeftButton, any<Qt::KeyboardModifier>({Qt::NoModifier, Qt::ShiftModifier}), place);
        if (clicks > 1) QTest::mouseDClick(&line, Qt::LeftButton, {}, place);
        if (clicks > 2) QTest::mouseClick(&line, Qt::LeftButton, {}, place);
        return QString("clicks at %1, %2 times").arg(letter).arg(clicks);
    }
    QString select() {
        const int from = upTo(line.text().size()), to = upTo(line.text().size());
        line.deselect(); // else it would be dragged
        QTest::mousePress(&line, Qt::LeftButton, {}, placeOf(from));
        QMouseEvent move(QEvent::MouseMove, placeOf(to), line.mapToGlobal(placeOf(to)), Qt::NoButton, Qt::LeftButton,
                         Qt::NoModifier);
        QApplication::sendEvent(&line, &move);
        QTest::mouseRelease(&line, Qt::LeftButton, {}, placeOf(to));
        return QString("selects from %1 to %2").arg(from).arg(to);
    }

    QString useMenu() {
        const QPoint place = placeOf(upTo(line.text().size()));
        const auto reason = any<QContextMenuEvent::Reason>({QContextMenuEvent::Mouse, QContextMenuEvent::Keyboard});
        if (reason == QContextMenuEvent::Mouse) QTest::mousePress(&line, Qt::RightButton, {}, place);
        QContextMenuEvent opening(reason, place, line.mapToGlobal(place));
        QApplication::sendEvent(&line, &opening);
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        QAction *const chosen = any(menu->actions());
        const QString name = chosen->text();
        const auto choose = [&] { QTest::mouseClick(menu, Qt::LeftButton, {}, menu->actionGeometry(chosen).center()); };
        if (!chosen->isEnabled() || chosen->isSeparator())
            QTest::keyClick(menu, Qt::Key_Escape);
        else
            name.contains("Paste") ? paste(choose) : choose();
        showActive(window); // a menu is a window among others in tests
        return "menu: " + name;
    }

    // Where lines are pasted or dropped they become one, without the last break.
    QString asOneLine(QString text, bool isAtEnd) const {
        if (!isPlain) return text;
        if (isAtEnd) text.remove(QRegularExpression("\n$"));
        return text.replace("\n", " ");
    }
    QString copyElsewhere() {
        QGuiApplication::clipboard()->setText(any(texts));
        return "copies elsewhere";
    }
    void paste(const std::function<void()> &press) {
        const QString copied = QGuiApplication::clipboard()->text();
        const bool isAtEnd = std::max(line.cursorPosition(), line.selectionEnd()) == line.text().size();
        QGuiApplication::clipboard()->setText(asOneLine(copied, isAtEnd));
        press();
        QGuiApplication::clipboard()->setText(copied);
    }
    QString drop() {
        const int letter = upTo(line.text().size());
        const QString text = any(texts);
        QMimeData dragged;
        dragged.setText(asOneLine(text, letter == line.text().size()));
        QDragEnterEvent over(placeOf(letter), Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
        QDropEvent drop(placeOf(letter), Qt::CopyAction, &dragged, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(&line, &over);
        QApplication::sendEvent(&line, &drop);
        return QString("drops at %1: ").arg(letter) + text;
    }

    QString leave() {
        switch (upTo(3)) {
        case 0:
            showActive(other);
            return "goes to another window";
        case 1:
            QTest::keyClick(&line, Qt::Key_Tab);
            break;
        case 2:
            QTest::mouseClick(&before, Qt::LeftButton);
            break;
        default:
            after.setFocus();
        }
        if (isPlain) line.home(false); // a long text shows its beginning
        return "leaves";
    }
    QString comeBack() {
        if (!window.isActiveWindow()) {
            showActive(window);
            return "comes back to the window";
        }
        switch (upTo(2)) {
        case 0:
            before.setFocus();
            QTest::keyClick(&before, Qt::Key_Tab);
            return "comes back with Tab";
        case 1:
            QTest::mouseClick(&line, Qt::LeftButton, {}, placeOf(upTo(line.text().size())));
            return "comes back with a click";
        default:
            line.setFocus();
            if (isPlain) line.end(false); // he types on there
            return "is led back";
        }
    }

    const QStringList texts{"Leeds", "12 Main Street", "12 Main Street\nLeeds\n", "\nUK\nEurope"};
    QLineEdit &line;
    const bool isPlain;
    std::mt19937 random;
    QWidget window, other;
    QLineEdit before, after;
};

QList<Scene> play(QWidget *field, QLineEdit *line, unsigned seed, QStringList &story) {
    Person person(field, line, seed);
    QList<Scene> scenes;
    for (int i = 0; i < 100; ++i) {
        story << person.step();
        runPending();
        scenes << person.scene();
    }
    return scenes;
}

TEST(PlainField, IsWhatATextFieldOfOneLineIsToItsUser) {
    const auto reset =
        qScopeGuard([ms = QApplication::doubleClickInterval()] { QApplication::setDoubleClickInterval(ms); });
    QApplication::setDoubleClickInterval(0); // however quick the machine is, the next step is no third click
    for (unsigned seed = 1; seed <= 5; ++seed) {
        QStringList story, sameStory;
        auto *field = new TextField;
        auto *plain = new QLineEdit;
        const QList<Scene> scenes = play(field, field->lineEdit(), seed, story),
                           plainOnes = play(plain, plain, seed, sameStory);
        for (int i = 0; i < scenes.size(); ++i) {
            if (plainOnes[i].cursor > plainOnes[i].text.size()) break; // Qt itself miscounts after "Undo, Undo, Redo"
            ASSERT_EQ(scenes[i], plainOnes[i])
                << "seed " << seed << ": " << qUtf8Printable(story.mid(0, i + 1).join('\n'));
        }
    }
}

} // namespace
