#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour_note.h"

#include <gtest/gtest.h>

namespace {

TourNote note(const QString &id, const QString &title, const QString &content = {}) {
    return {.id = id, .title = title, .content = content, .createdAt = DateTime(QDate(2026, 3, 1))};
}

TEST(NoteChanges, AnEditTouchesOnlyWhatWasWritten) {
    const TourNote before = note("a", "Van", "Keys at the desk"), after = note("a", "Van", "Keys with Ida");
    const NoteEdit edit{before, after};
    const Tour renamedMeanwhile{.notes = {shared(note("b", "New")), shared(note("a", "Bus", "Keys at the desk"))}};
    const Tour changed = withNoteEdit(renamedMeanwhile, edit);
    EXPECT_EQ(*changed.notes[1], note("a", "Bus", "Keys with Ida"));
    EXPECT_EQ(changed.notes[0], renamedMeanwhile.notes[0]);

    const Tour writtenMeanwhile{.notes = {shared(note("a", "Van", "Keys at the desk\nAsk Bob"))}};
    EXPECT_EQ(withNoteEdit(writtenMeanwhile, edit).notes[0]->content, "Keys with Ida\nAsk Bob") << "both lines stand";

    const Tour deletedMeanwhile;
    EXPECT_EQ(*withNoteEdit(deletedMeanwhile, edit).notes[0], after) << "what was written is kept";
    EXPECT_TRUE(withNoteEdit(deletedMeanwhile, {before, before}).notes.isEmpty()) << "what was only read is not";
}

TEST(NoteChanges, ADeletedRecordReturnsToItsPlace) {
    const Tour tour{.notes = {shared(note("a", "1")), shared(note("b", "2")), shared(note("c", "3"))}};
    const Tour restored = withNote(withoutNote(tour, "b"), note("b", "2"), 1);
    EXPECT_EQ(restored.notes[1]->id, "b");
    EXPECT_EQ(restored.notes.size(), 3);
    EXPECT_EQ(withNote(Tour(), note("b", "2"), 7).notes.size(), 1) << "the others may be gone, too";
}

TEST(NoteChanges, UnsavedTextsReachTheLatestLists) {
    const auto late = shared(Reminder{.id = "late", .text = "Call"});
    const Tour tour{.reminders = {late, shared(Reminder{.id = "old", .text = "Book van", .isCompleted = true})}};
    const Tour changed =
        withUnsaved(tour, {.newReminder = Reminder{.id = "new"}, .reminderText = std::pair("old", "Book a bus")});
    ASSERT_EQ(changed.reminders.size(), 3);
    EXPECT_EQ(changed.reminders[0]->id, "new");
    EXPECT_EQ(changed.reminders[1], late);
    EXPECT_EQ(*changed.reminders[2], (Reminder{.id = "old", .text = "Book a bus", .isCompleted = true}));
}

TEST(NoteChanges, AClosedNoteShowsItsFirstLine) {
    const QString sixty(60, 'x');
    const struct {
        QString content;
        NotePreview preview;
    } cases[] = {
        {"", {}},
        {"  \n ", {}},
        {sixty, {sixty, false}},
        {sixty + "x", {sixty + "x", true}},
        {"one\ntwo", {"one", true}},
    };
    for (const auto &[content, preview] : cases) EXPECT_EQ(previewOf(content), preview) << content.toStdString();
}

} // namespace
