#include "features/tours/presentation/notes_tab.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/scroll_view.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notes_notifier.h"

#include <QStackedWidget>

NotesTab::NotesTab(Scope &scope, const QString &tourId)
    : scope(scope), tourId(tourId), rows(new RecordRows<NoteItem>), pages(new QStackedWidget) {
    auto *list = new QWidget;
    auto *inList = new QVBoxLayout(list);
    inList->setContentsMargins(Space::s, Space::xs, Space::l, 0); // for the scroll bar and the focus ring
    inList->addWidget(rows);
    inList->addStretch();
    pages->addWidget(emptyHint(scope, tourId, "No notes yet.", "Add one to get started!"));
    pages->addWidget(new ScrollView(list));

    auto *addition = new Button("Add New Note",
                                {.kind = ButtonKind::text, .icon = AppIcon::add, .minimumHeight = ButtonHeight::bar});
    connect(addition, &Button::clicked, this, [this, addition] { (void)addition->busyWhile(add()); });
    auto *bottom = new QWidget;
    auto *inBottom = new QVBoxLayout(bottom);
    inBottom->setSpacing(Space::xs);
    inBottom->addWidget(new Divider);
    inBottom->addWidget(addition);
    auto *column = new QVBoxLayout(this);
    column->addWidget(pages, 1);
    column->addWidget(forEditors(scope, tourId, bottom));
}

// What somebody is writing into a note outlives its deletion elsewhere.
Records<TourNote> NotesTab::withWritten(Records<TourNote> notes) {
    for (qsizetype place = 0; place < shown.size(); ++place) {
        const auto &note = shown[place];
        if (recordIn(notes, note->id) || note->id == deletedNoteId) continue;
        const NoteEdit edit = rows->row(note->id)->edit();
        if (edit.isEmpty()) continue;
        notes.insert(std::min(place, notes.size()), note);
        if (!isLeaving) (void)tellProblem(this, scope.notifier(tourNotesProvider(tourId)).keepNote(edit));
    }
    return notes;
}

void NotesTab::show(const Records<TourNote> &notes) {
    shown = withWritten(notes);
    rows->show(shown, [this](const Shared<TourNote> &) {
        const auto storeWith = [this](Task<TourOutcome> (TourNotesNotifier::*store)(NoteEdit)) {
            return [this, store](const NoteEdit &edit) {
                if (isLeaving || edit.after.id == deletedNoteId) return;
                (void)tellProblem(this, (scope.notifier(tourNotesProvider(tourId)).*store)(edit));
            };
        };
        return new NoteItem(scope, tourId,
                            {.update = storeWith(&TourNotesNotifier::editNote),
                             .keep = storeWith(&TourNotesNotifier::keepNote),
                             .remove = [this](const TourNote &note) { (void)remove(note); }});
    });
    if (!recordIn(notes, deletedNoteId)) deletedNoteId.clear(); // it may come back
    pages->setCurrentIndex(shown.isEmpty() ? 0 : 1);
    if (NoteItem *added = rows->row(newNoteId)) {
        newNoteId.clear();
        added->editTitle();
        rows->reveal(added);
    }
}

QList<NoteEdit> NotesTab::unsaved() const {
    QList<NoteEdit> edits;
    for (const auto &note : shown) {
        const NoteEdit edit = rows->row(note->id)->edit();
        if (!edit.isEmpty() && note->id != deletedNoteId) edits << edit;
    }
    return edits;
}

Task<> NotesTab::add() {
    const TourNote note{.createdAt = scope.read(clockProvider)->now()};
    newNoteId = note.id;
    co_await tellProblem(this, scope.notifier(tourNotesProvider(tourId)).addNote(note));
}

Task<> NotesTab::remove(TourNote note) {
    const auto place = shown.indexOf(recordIn(shown, note.id));
    deletedNoteId = note.id;
    if (!co_await tellProblem(this, scope.notifier(tourNotesProvider(tourId)).deleteNote(note.id))) {
        deletedNoteId.clear();
        co_return;
    }
    const auto restore = [&scope = scope, tourId = tourId, note, place] {
        (void)tellProblem(nullptr, scope.notifier(tourNotesProvider(tourId)).restoreNote(note, place));
    };
    showSnackBar({.text = note.title.isEmpty() ? "Note deleted" : "Note deleted: " + note.title,
                  .action = "Undo",
                  .onAction = restore,
                  .context = this});
}
