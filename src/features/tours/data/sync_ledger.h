#pragma once
// What this machine still owes the web service, on disk before anything else happens: tours not yet uploaded, tours
// deleted here, deletions not yet passed on. One ledger for all users of the machine.
#include "core/async/serial_queue.h"
#include "core/async/task.h"
#include "core/values/json.h"
#include "features/tours/data/tour_key.h"

struct TourDeletion {
    TourKey tour;
    QString actingUserId; // on whose behalf it was deleted
    bool arrived = false; // at the web service
    bool operator==(const TourDeletion &) const = default;
};

class SyncLedger : public QObject {
public:
    explicit SyncLedger(QString folder) : folder(std::move(folder)) {}
    Task<> load();
    bool knowsPending() const { return pendingKnown; } // else its file is missing or damaged

    // In the order in which they came. Changes are on disk when the task is done.
    QStringList pendingTours(const QString &userId) const;
    bool isPending(const TourKey &tour) const { return pending.contains(tour.text()); }
    Task<> addPending(QList<TourKey> tours); // throws FileError: without this mark a change could get lost
    Task<> removePending(TourKey tour);

    bool isDeleted(const TourKey &tour) const;  // by this user; an old ledger doesn't say by whom and hides it from all
    bool hasArrived(const TourKey &tour) const; // its deletion
    QList<TourDeletion> deletionsOf(const QString &userId) const;
    QList<TourDeletion> deletionsToSend(const QString &userId) const; // a disk that refuses to keep these is logged
    Task<> addDeletion(TourDeletion deletion);
    Task<> deletionArrived(TourKey tour);
    Task<> takeBackDeletions(QList<TourKey> tours); // throws FileError, and then they are still deleted

private:
    Json::List owners() const;
    Task<> save(QString file, Json content); // throws FileError
    Task<> savePending();                    // throws FileError
    Task<> writePending();
    Task<> saveDeletions();

    QString folder;
    bool pendingKnown = true;
    QStringList pending;
    std::optional<QStringList> writtenPending; // none: there is no file that can be read
    QStringList deletedIds;
    QList<TourDeletion> deletions; // whose the deleted ids are, and which the web service knows of
    SerialQueue writes;
};
