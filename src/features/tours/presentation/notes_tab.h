#pragma once
#include "core/widgets/record_rows.h"
#include "features/tours/presentation/note_item.h"

class Button;
class QStackedWidget;

// The notes of a tour as tiles, the newest first.
class NotesTab : public QWidget {
public:
    NotesTab(Scope &scope, const QString &tourId);

    void show(const Records<TourNote> &notes);
    QList<NoteEdit> unsaved() const;
    void setLeaving(bool on) { isLeaving = on; } // whoever closes the notes saves what is unsaved

private:
    Records<TourNote> withWritten(Records<TourNote> notes);
    Task<> add();
    Task<> remove(TourNote note);

    Scope &scope;
    const QString tourId;
    RecordRows<NoteItem> *const rows;
    QStackedWidget *const pages; // the rows, or a hint where there are none
    Records<TourNote> shown;
    QString newNoteId, deletedNoteId;
    bool isLeaving = false;
};
