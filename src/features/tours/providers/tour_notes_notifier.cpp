#include "features/tours/providers/tour_notes_notifier.h"

#include "core/services/notification_service.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"

namespace {

bool isBlank(const TourNote &note) { return note.title.isEmpty() && note.content.isEmpty(); }

} // namespace

TourNotesNotifier::TourNotesNotifier(Ref &ref, const QString &tourId)
    : Notifier(ref, {}),
      repository(ref.read(tourRepositoryProvider)),
      userId(ref.read(signedInUserIdProvider)),
      tourId(tourId) {}

void TourNotesNotifier::started() {
    connect(repository.get(), &TourRepository::tourStored, this, [this](const QString &user, const Shared<Tour> &tour) {
        if (user == userId && tour->id == tourId && !tour->isSummary) setState(State::loaded(tour));
    });
    (void)load();
}

Task<> TourNotesNotifier::load() {
    const auto tour = co_await repository->ensureTourDetailsLoaded(userId, tourId);
    if (tour && !tour->isSummary)
        setState(State::loaded(tour));
    else if (!state().hasValue())
        setState(State::failed("The notes of this tour aren't on this computer yet. Connect to the internet and open "
                               "them again."));
}

// ---- notes ----

Task<TourOutcome> TourNotesNotifier::addNote(TourNote note) {
    return change([note](const Tour &tour) { return withNote(tour, note); }, {});
}

Task<TourOutcome> TourNotesNotifier::keepNote(NoteEdit edit) {
    if (isBlank(edit.before)) newNotes << edit.after.id;
    return change([edit](const Tour &tour) { return withNoteEdit(tour, edit); }, {});
}

Task<TourOutcome> TourNotesNotifier::editNote(NoteEdit edit) {
    const bool isFirst = (newNotes.remove(edit.after.id) || isBlank(edit.before)) && !isBlank(edit.after);
    return change([edit](const Tour &tour) { return withNoteEdit(tour, edit); },
                  isFirst ? "Note Created" : "Note Updated");
}

Task<TourOutcome> TourNotesNotifier::deleteNote(QString id) {
    return change([id](const Tour &tour) { return withoutNote(tour, id); }, "Note Deleted");
}

Task<TourOutcome> TourNotesNotifier::restoreNote(TourNote note, qsizetype place) {
    return change([note, place](const Tour &tour) { return withNote(tour, note, place); }, "Note Restored");
}

// ---- reminders ----

Task<TourOutcome> TourNotesNotifier::addReminder(Reminder reminder) {
    return change([reminder](const Tour &tour) { return withReminder(tour, reminder); }, "Reminder Created",
                  {reminder.id});
}

Task<TourOutcome> TourNotesNotifier::writeReminder(QString id, QString text) {
    return changeReminder(id, [text](Reminder &reminder) { reminder.text = text; }, "Reminder Updated");
}

Task<TourOutcome> TourNotesNotifier::moveReminder(QString id, DateTime to) {
    const bool isAhead = to.isAfter(scope.read(clockProvider)->now()); // it is to ring, also when it was done before
    return changeReminder(
        id,
        [to, isAhead](Reminder &reminder) {
            reminder.dateTime = to;
            if (isAhead) reminder.isCompleted = false;
        },
        "Reminder Updated");
}

Task<TourOutcome> TourNotesNotifier::markReminder(QString id, bool isCompleted) {
    return changeReminder(
        id, [isCompleted](Reminder &reminder) { reminder.isCompleted = isCompleted; },
        isCompleted ? "Reminder Completed" : "Reminder Restored");
}

Task<TourOutcome> TourNotesNotifier::deleteReminder(QString id) {
    return change([id](const Tour &tour) { return withoutReminder(tour, id); }, "Reminder Deleted", {id});
}

Task<TourOutcome> TourNotesNotifier::restoreReminder(Reminder reminder, qsizetype place) {
    return change([reminder, place](const Tour &tour) { return withReminder(tour, reminder, place); },
                  "Reminder Restored", {reminder.id});
}

Task<TourOutcome> TourNotesNotifier::save(UnsavedNotes unsaved) {
    QStringList reminderIds;
    if (unsaved.newReminder) reminderIds << unsaved.newReminder->id;
    if (unsaved.reminderText) reminderIds << unsaved.reminderText->first;
    return change([unsaved](const Tour &tour) { return withUnsaved(tour, unsaved); }, "Data Saved", reminderIds);
}

// ---- all of them ----

Task<TourOutcome> TourNotesNotifier::changeReminder(const QString &id, std::function<void(Reminder &)> change,
                                                    const QString &notice) {
    return this->change([id, change](const Tour &tour) { return withReminderChange(tour, id, change); }, notice, {id});
}

Task<TourOutcome> TourNotesNotifier::change(std::function<Tour(Tour)> change, QString notice, QStringList reminderIds) {
    const TourOutcome outcome = co_await outcomeOf(repository->change(userId, tourId, std::move(change)));
    if (!outcome) co_return outcome;
    for (const QString &id : reminderIds) follow(*outcome.tour, id);
    if (!notice.isEmpty()) notifyOfTour(scope, tourId, notice);
    co_return outcome;
}

// A notification takes the place of the reminder's earlier one; a reminder that is over gets none.
void TourNotesNotifier::follow(const Tour &tour, const QString &reminderId) {
    const auto service = scope.read(notificationServiceProvider);
    const auto reminder = recordIn(tour.reminders, reminderId);
    if (!reminder || reminder->isDone(scope.read(clockProvider)->now()) || !reminder->dateTime)
        (void)service->cancelReminderNotification(reminderId);
    else if (scope.read(settingsProvider).value().notificationsEnabled)
        (void)service->scheduleReminderNotification(*reminder, tourId);
}
