#pragma once
// The tours on this machine's disk. Those used last are kept in memory, of the others only what lists show; they are read
// again when somebody wants them. What writes into a tour's folder waits for its turn; what the web service has to learn
// of it is marked in the ledger before. Nothing here knows the web service.
#include "core/async/freed_on_worker.h"
#include "core/async/serial_queue.h"
#include "features/tours/data/cached_tour.h"
#include "features/tours/data/kept_copies.h"
#include "features/tours/data/sync_ledger.h"
#include "features/tours/data/tour_tree_swap.h"

struct JoinedTour;
struct LocalTour;

class TourStore : public QObject {
    Q_OBJECT
public:
    explicit TourStore(QString documents);
    Task<> ready(); // waits for the ledger, and while the tours are being replaced

    QString toursFolder() const { return documents + "/tours"; }
    QString removedFolder() const { return documents + "/velquarin/removed"; }
    QString folderOf(const TourKey &tour) const;
    KeptCopies copiesOf(const TourKey &tour) const; // of what the web service had
    CachedTourRef cachedTour(const TourKey &tour);  // throws ReadError when no folder can have its name
    CachedTourRef knownTour(const TourKey &tour) const { return cachedTours.value(tour); }
    QList<CachedTourRef> knownTours() const { return cachedTours.values(); }

    Task<TourRef> read(CachedTourRef cached);
    Task<TourRef> readListed(CachedTourRef cached); // see asListed()
    Task<QList<TourRef>> readAll(QString userId);   // likewise, in the order of the file system

    // store.inTurn(cached, [this, cached] { return ...; }): the work may use what stands below.
    template<class F> auto inTurn(CachedTourRef cached, F work) -> std::invoke_result_t<F> {
        while (replacement) co_await replacement->task();
        co_return co_await turns.run(cached->key.text(), std::move(work));
    }
    Task<> makeFolder(CachedTourRef cached);
    Task<TourRef> write(CachedTourRef cached, TourRef tour); // changed here
    Task<> markPending(CachedTourRef cached);                // before it is changed; throws FileError
    Task<> unmarkMissing(CachedTourRef cached);              // a new one of which nothing but the mark came to the disk
    Task<bool> remove(CachedTourRef cached);
    // With all its files, beside the tours, until it comes back: somebody who was away may go on with a deleted tour as he
    // knew it. False when there is nothing to move.
    Task<bool> setAside(CachedTourRef cached);
    Task<bool> bringBack(CachedTourRef cached);
    Task<> forgetOldest(QString userId, Instant now); // of those that were set aside, by number and age

    // What the web service's copy makes of the tour. False when the tour has changed since it was joined.
    LocalTour local(const CachedTour &cached, Instant now) const;
    Task<bool> keep(CachedTourRef cached, quint64 revision, LocalTour local, FreedOnWorker<JoinedTour> joined);
    Task<> forgetSent(CachedTourRef cached); // the last upload did not arrive

    Task<> prepareBackup(QString userId, QStringList guestsTours); // which somebody else owns
    // Puts other files in place of all the user's tours while nobody reads or changes them. Throws FileError, and then
    // the old tours are there.
    Task<> replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap);

    Task<> idle() { return turns.idle(); } // until every change that has begun is on disk
    quint64 moment() { return ++ticks; }

    SyncLedger ledger;

Q_SIGNALS:
    void tourStored(const QString &userId, const TourRef &tour);
    void tourRemoved(const QString &userId, const QString &tourId);
    void tourDamaged(const QString &userId, const QString &message); // for the user

private:
    Task<> start();
    Task<> tellOfDamage(CachedTourRef cached);
    void letGoOfUnused();
    Task<> writeFiles(CachedTourRef cached, TourRef tour, std::optional<TourLineage> included);
    void tourHasChanged(CachedTourRef cached, quint64 at);
    void tourIsGone(CachedTourRef cached);
    TourFiles filesOf(const TourKey &tour) const { return TourFiles(folderOf(tour)); }
    TourFiles asideOf(const TourKey &tour) const;
    Task<> finishRestores();
    Task<> finishRestore(QString userId);
    Task<> markUploadedTours();
    Task<> replaceFiles(QString userId, QStringList toUpload, TourTreeSwap swap);

    const QString documents;
    SerialQueue turns;
    std::optional<Task<>> started;
    std::optional<Answer<void>> replacement; // given when it is over
    QHash<TourKey, CachedTourRef> cachedTours;
    quint64 ticks = 0;
};
