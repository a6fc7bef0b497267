#pragma once
// What a user changes of the notes and reminders of a tour. Each is found by its id in the tour that is given, the
// latest stored one, so that what came meanwhile stays.
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/tour_note.h"

struct NoteEdit {
    TourNote before, after; // as the user found it and left it
    bool isEmpty() const { return before == after; }
};

Tour withNote(Tour tour, TourNote note, qsizetype place = 0);
Tour withNoteEdit(Tour tour, const NoteEdit &edit); // what was written outlives a deletion elsewhere
Tour withoutNote(Tour tour, const QString &id);

// Notes that hold a setting of the tour are found by their title.
Shared<TourNote> noteTitled(const QList<Shared<TourNote>> &notes, const QString &title); // the first one
Tour withNoteContent(Tour tour, const TourNote &ifNew, const QString &content);          // of the one with its title

Tour withReminder(Tour tour, Reminder reminder, qsizetype place = 0); // in place of the one with its id, if any
Tour withReminderChange(Tour tour, const QString &id, const std::function<void(Reminder &)> &change);
Tour withoutReminder(Tour tour, const QString &id);

template<class T> Shared<T> recordIn(const QList<Shared<T>> &records, const QString &id) {
    const auto found = std::ranges::find(records, id, [](const Shared<T> &record) { return record->id; });
    return found == records.end() ? nullptr : *found;
}

// What was typed when the notes are left, and not stored yet.
struct UnsavedNotes {
    QList<NoteEdit> notes;
    std::optional<Reminder> newReminder;
    std::optional<std::pair<QString, QString>> reminderText; // of the one with this id
    bool isEmpty() const { return notes.isEmpty() && !newReminder && !reminderText; }
};
Tour withUnsaved(Tour tour, const UnsavedNotes &unsaved);

// The first line of a note, for its closed tile.
struct NotePreview {
    QString line; // empty when there is nothing to show
    bool hasMore = false;
    bool operator==(const NotePreview &) const = default;
};
NotePreview previewOf(const QString &content);
