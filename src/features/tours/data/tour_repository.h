#pragma once
// The one store of the users' tours on this machine.
//
// A tour changes in one way: change() hands a function the latest stored tour and stores what it returns. Changes of
// one tour follow each other; each is on disk when its task is done, is told by tourStored, and is soon uploaded in the
// background. What can't be uploaded now stays marked and goes up later: a failed upload is never a failed change.
//
//     co_await repository->change(userId, tourId, [venue](Tour tour) { return withSavedVenues(tour, {venue}); });
//
// Ready-made functions are in venue_changes.h, note_changes.h, tour_edit.h and papers/domain/tour_papers.h.
//
// Changes throw FileError when the disk refuses, and TourNotLoaded when only a part of the tour is here and the rest
// can't be fetched. A tour that isn't there gives nothing.
#include "features/tours/data/cached_tour.h"
#include "features/tours/data/tour_needs.h"

class TourTreeSwap;
class VenueFiles;
struct DeletedTour;

class TourRepository : public QObject {
    Q_OBJECT
public:
    using Needs = TourNeeds;
    explicit TourRepository(Needs needs);
    ~TourRepository() override;

    QString getToursDirectory(const QString &userId) const;

    Task<TourRef> getTour(QString userId, QString tourId);
    Task<QList<TourRef>> getTours(QString userId); // for lists, see asListed(); in the order of the file system

    using Change = TourChange;
    Task<TourRef> change(QString userId, QString tourId, Change change);

    Task<TourRef> createTour(QString userId, JsonObject fields, std::optional<QString> ownerId = {});
    Task<bool> deleteTour(QString userId, QString tourId);

    VenueFiles &venueFiles(); // what research found for the tours

    // ---- in step with the web service ----

    // Done when the web service has the tour as it is then, or when it waits for its next chance. Never fails.
    Task<> syncToCloud(QString userId, QString tourId);
    Task<> processPendingSyncs(); // everything that waits, of the signed-in user
    // Changes go up when the user pauses. For him who leaves or shows others what he wrote they go now. Done when they
    // have been sent or can't be, after some seconds at most.
    Task<> sendChanges();
    bool isInStep(const QString &userId) const; // nothing waits
    // The user has read what he wrote in a tour that its owner deleted; until then he is told with each start.
    Task<> deletionWasRead(QString userId, QString tourId);

    // A moment to take before something is requested that restoreFromSync() will be given: what has changed here since
    // is newer than the answer and stays.
    using Moment = quint64;
    Moment moment();
    // Of the tours here those that the web service has had. What it is asked next may lack the others.
    Task<QSet<QString>> toursThere(QString userId);
    // Takes over tours as the web service sent them, headers or whole ones. With removeMissing the list holds all of
    // the user's tours, and what it lacks is removed here.
    Task<> restoreFromSync(QString userId, Json::List tours, bool removeMissing, Moment requestedAt);
    // Fetches what other machines stored of one tour. Throws what the request throws, and FileError.
    Task<> refreshTour(QString userId, QString tourId);
    // The same for who is about to do what others may have done. Throws nothing, and takes some seconds at most.
    Task<> fetchNews(QString userId, QString tourId);
    // The tour with its contents, fetched when only the header is here. The header when that fails.
    Task<TourRef> ensureTourDetailsLoaded(QString userId, QString tourId);

    // Puts other files in place of all the user's tours while nobody reads or changes them. Throws FileError, and then
    // the old tours are there.
    Task<> replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap);
    // Puts beside these tours of others what is needed to join unsent changes to them once the backup is restored.
    Task<> prepareBackup(QString userId, QStringList guestsTours);

    Task<> idle(); // until every change that has begun is on disk
    // The same before the program ends, tables of venues included. What the disk refuses meanwhile is not dropped, for
    // those who asked for it are leaving: it comes before the next change of its tour, and calling this again tries it
    // again. Throws while something is still refused.
    Task<> written();

Q_SIGNALS:
    void tourStored(const QString &userId, const TourRef &tour);
    void tourRemoved(const QString &userId, const QString &tourId);
    void deletionArrived(const QString &userId, const QString &tourId); // the web service no longer has it either
    // For the user: a tour on this machine can't be read, why a deleted one is back, whose changes others don't see, and
    // where he doesn't see theirs.
    void tourDamaged(const QString &userId, const QString &message);
    void deletionUndone(const QString &userId, const QString &message);
    void changesRefused(const QString &userId, const QString &message);
    void deletedByOwner(const QString &userId, const DeletedTour &tour);
    void newsRefused(const QString &userId, const QString &message);

private:
    Task<TourRef> changeSoon(CachedTourRef cached, Change change);
    Task<TourRef> changeInTurn(CachedTourRef cached, Change change);
    void forgetEnded();
    Task<TourRef> createInTurn(CachedTourRef cached, TourRef tour);
    Task<bool> deleteInTurn(CachedTourRef cached);

    struct Parts;
    const Needs needs;
    const std::unique_ptr<Parts> parts;
    struct Begun {
        CachedTourRef cached;
        Change change;
        Task<TourRef> task;
    };
    QList<Begun> begun; // changes that may not be on disk yet
    bool isEnding = false;
};
