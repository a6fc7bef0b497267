#include "features/itinerary/widgets/itinerary_note_field.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/itinerary/widgets/day_texts.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QApplication>
#include <QBoxLayout>
#include <QShortcut>
#include <QTimer>

ItineraryNoteField::ItineraryNoteField(Scope &scope, QString tourId, qint64 day, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      tourId(std::move(tourId)),
      day(day),
      text(new TextLabel({}, {.role = TextRole::bodySmall, .color = &AppTheme::hint, .italic = true})),
      shown(new AppTapArea(text, {.borderRadius = Radius::small})) {
    auto *column = new QVBoxLayout(this);
    column->addWidget(shown);
    setPlainToolTip(shown, "Edit Note");
    connect(shown, &AppTapArea::clicked, this, [this] { edit(shown); });
    setVisible(false);
}

void ItineraryNoteField::setNote(const QString &written) {
    const QString note = written.trimmed(); // blanks alone are none
    text->setText(note);
    shown->setAccessibleName(note);
    setVisible(editor || !note.isEmpty());
}

void ItineraryNoteField::setReadOnly(bool on) {
    shown->setAttribute(Qt::WA_TransparentForMouseEvents, on);
    shown->setFocusPolicy(on ? Qt::NoFocus : Qt::StrongFocus);
}

void ItineraryNoteField::edit(QWidget *from) {
    if (editor) return editor->setFocus();
    const auto tour = scope.read(tourProvider(tourId));
    if (!tour.hasValue()) return;
    opener = from;
    auto *field =
        new TourTextField(scope, tourId, noteOfDay(**tour.data, day),
                          {.hint = "Add a note...", .padding = {Space::m, Space::s}, .radius = Radius::medium});
    field->lineEdit()->setAccessibleName("Note");
    editor = new QWidget;
    auto *row = new QHBoxLayout(editor);
    row->setSpacing(Space::xs);
    row->addWidget(field, 1);
    editor->setFocusProxy(field);
    if (window()->width() < wideWindow) {
        auto *save = new IconButton(AppIcon::check, "Save Note");
        connect(save, &Button::clicked, this, &ItineraryNoteField::close);
        row->addWidget(save);
    }
    connect(field, &TextField::submitted, this, &ItineraryNoteField::close);
    connect(qApp, &QApplication::focusChanged, editor, [this] { closeOnceLeft(); });
    connect(new QShortcut(Qt::Key_Escape, editor, nullptr, nullptr, Qt::WidgetWithChildrenShortcut),
            &QShortcut::activated, this, [this, field] {
                field->takeBack();
                close();
            });
    layout()->addWidget(editor);
    continueTabOrder(shown, editor);
    show();
    editor->show();
    field->setFocus();
    shown->hide();
}

// What the user presses stays under the pointer until he lets it go.
void ItineraryNoteField::closeOnceLeft() {
    const QWidget *focused = QApplication::focusWidget();
    if (!focused || !editor || editor->isAncestorOf(focused)) return;
    if (!QGuiApplication::mouseButtons()) return close();
    QTimer::singleShot(50, editor, [this] { closeOnceLeft(); });
}

void ItineraryNoteField::close() { // the field stores what was typed, at the latest when it goes
    if (!editor) return;
    QWidget *const gone = std::exchange(editor, nullptr);
    const bool hasNote = !text->text().isEmpty();
    shown->show();
    if (gone->isAncestorOf(QApplication::focusWidget()) && takesTab(opener)) opener->setFocus();
    setVisible(hasNote);
    gone->hide();
    gone->deleteLater();
}
