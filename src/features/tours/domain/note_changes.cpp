#include "features/tours/domain/note_changes.h"

#include "features/tours/domain/reminder.h"
#include "features/tours/domain/text_join.h"
#include "features/tours/domain/tour_note.h"

namespace {

constexpr int longestPreview = 60;

template<class T> void remove(QList<Shared<T>> &records, const QString &id) {
    records.removeIf([&id](const Shared<T> &record) { return record->id == id; });
}

template<class T> void put(QList<Shared<T>> &records, T record, qsizetype place) {
    for (auto &known : records)
        if (known->id == record.id) return void(known = shared(std::move(record)));
    records.insert(std::min(place, records.size()), shared(std::move(record)));
}

} // namespace

Tour withNote(Tour tour, TourNote note, qsizetype place) {
    put(tour.notes, std::move(note), place);
    return tour;
}

Tour withNoteEdit(Tour tour, const NoteEdit &edit) {
    if (edit.isEmpty()) return tour;
    const auto known = recordIn(tour.notes, edit.after.id);
    TourNote note = known ? *known : edit.after;
    if (edit.after.title != edit.before.title) note.title = edit.after.title;
    if (edit.after.content != edit.before.content)
        note.content =
            known ? joinedTyping(edit.before.content, edit.after.content, known->content) : edit.after.content;
    return withNote(std::move(tour), std::move(note));
}

Tour withoutNote(Tour tour, const QString &id) {
    remove(tour.notes, id);
    return tour;
}

Shared<TourNote> noteTitled(const QList<Shared<TourNote>> &notes, const QString &title) {
    const auto found = std::ranges::find(notes, title, [](const Shared<TourNote> &note) { return note->title; });
    return found == notes.end() ? nullptr : *found;
}

Tour withNoteContent(Tour tour, const TourNote &ifNew, const QString &content) {
    const auto known = noteTitled(tour.notes, ifNew.title);
    if (known ? known->content == content : content.isEmpty()) return tour;
    TourNote note = known ? *known : ifNew;
    note.content = content;
    const qsizetype end = tour.notes.size();
    return withNote(std::move(tour), std::move(note), end);
}

Tour withReminder(Tour tour, Reminder reminder, qsizetype place) {
    put(tour.reminders, std::move(reminder), place);
    return tour;
}

Tour withReminderChange(Tour tour, const QString &id, const std::function<void(Reminder &)> &change) {
    const auto known = recordIn(tour.reminders, id);
    if (!known) return tour;
    Reminder changed = *known;
    change(changed);
    return withReminder(std::move(tour), std::move(changed));
}

Tour withoutReminder(Tour tour, const QString &id) {
    remove(tour.reminders, id);
    return tour;
}

Tour withUnsaved(Tour tour, const UnsavedNotes &unsaved) {
    for (const NoteEdit &edit : unsaved.notes) tour = withNoteEdit(std::move(tour), edit);
    if (unsaved.newReminder) tour = withReminder(std::move(tour), *unsaved.newReminder);
    if (!unsaved.reminderText) return tour;
    const auto &[id, text] = *unsaved.reminderText;
    return withReminderChange(std::move(tour), id, [&text](Reminder &reminder) { reminder.text = text; });
}

NotePreview previewOf(const QString &content) {
    if (content.trimmed().isEmpty()) return {};
    const QString line = content.section('\n', 0, 0);
    return {line, line.size() > longestPreview || content.contains('\n')};
}
