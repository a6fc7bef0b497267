#pragma once
// The notes and reminders of one tour, for the dialog in which the user keeps them. Its state is the tour with its
// contents, once they are on this machine.
//
// Every operation works on the latest stored lists and tells whether that was stored; the desktop's notifications of
// reminders follow. What belongs to a user who has signed out meanwhile is still stored for him.
#include "features/tours/domain/note_changes.h"
#include "features/tours/providers/tour_outcome.h"

class TourRepository;

class TourNotesNotifier : public Notifier<AsyncValue<Shared<Tour>>> {
public:
    TourNotesNotifier(Ref &ref, const QString &tourId);
    void started() override;

    Task<TourOutcome> addNote(TourNote note);
    Task<TourOutcome> editNote(NoteEdit edit);
    Task<TourOutcome> keepNote(NoteEdit edit); // while it is being written: the desktop isn't told yet
    Task<TourOutcome> deleteNote(QString id);
    Task<TourOutcome> restoreNote(TourNote note, qsizetype place);

    Task<TourOutcome> addReminder(Reminder reminder);
    Task<TourOutcome> writeReminder(QString id, QString text);
    Task<TourOutcome> moveReminder(QString id, DateTime to);
    Task<TourOutcome> markReminder(QString id, bool isCompleted);
    Task<TourOutcome> deleteReminder(QString id);
    Task<TourOutcome> restoreReminder(Reminder reminder, qsizetype place);

    Task<TourOutcome> save(UnsavedNotes unsaved);

private:
    Task<> load();
    Task<TourOutcome> changeReminder(const QString &id, std::function<void(Reminder &)> change, const QString &notice);
    Task<TourOutcome> change(std::function<Tour(Tour)> change, QString notice, QStringList reminderIds = {});
    void follow(const Tour &tour, const QString &reminderId);

    const std::shared_ptr<TourRepository> repository;
    const QString userId, tourId;
    QSet<QString> newNotes; // ids of those that are written for the first time
};

inline constexpr NotifierFamily<TourNotesNotifier> tourNotesProvider{whileWatched};
