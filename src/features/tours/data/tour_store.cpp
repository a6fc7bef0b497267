#include "features/tours/data/tour_store.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"
#include "core/platform/make_own_folder.h"
#include "core/platform/remove_folder.h"
#include "core/values/ids.h"
#include "features/tours/data/cloud_copy.h"
#include "features/tours/domain/tour_listing.h"

#include <QDir>
#include <QFileInfo>

namespace {

constexpr qsizetype mostInMemory = 8; // beside those that somebody works with
constexpr qsizetype mostAtOnce = 16;  // are read for a list; the little that stays of each keeps memory from the system

QList<TourKey> toursIn(const QString &tree, const QString &userId) {
    QList<TourKey> tours;
    const QString folder = tree + "/" + userId + "/";
    for (const QString &tourId : QDir(folder).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (TourFiles(folder + tourId).read().tour) tours << TourKey{userId, tourId};
    return tours;
}

// Without a word it would seem to be gone.
QString toldOfDamage(const TourFiles &files, const KeptCopies &copies) {
    const auto known = copies.list();
    const QString name = known.isEmpty() ? QString() : copies.read(known.last()).tour[u"name"].toString();
    return (name.isEmpty() ? "A tour" : '"' + name + '"') + " can't be read on this computer: the file " +
           QDir::toNativeSeparators(files.path("tour.json")) +
           " is damaged. What the web service has of the tour comes back with the next sync.";
}

} // namespace

TourStore::TourStore(QString documents) : ledger(documents + "/velquarin"), documents(std::move(documents)) {
    started.emplace(start());
}

// ---- the start ----

Task<> TourStore::start() {
    co_await ledger.load();
    co_await finishRestores();
    if (!ledger.knowsPending()) co_await markUploadedTours().finish();
}

// A backup may have taken the place of a user's tours when the program ended.
Task<> TourStore::finishRestores() {
    const auto carryOut = [tree = toursFolder()] { return TourTreeSwap::carryOutInterrupted(tree); };
    for (const QString &userId : co_await onWorker(carryOut))
        co_await finishRestore(userId).finish(); // what the disk refuses is tried with the next start
}

// Restored tours are no longer deleted, and those that wait for their upload go up as they are.
Task<> TourStore::finishRestore(QString userId) {
    const QString tree = toursFolder(), copies = documents + "/velquarin/common/" + userId;
    co_await ledger.takeBackDeletions(co_await onWorker([tree, userId] { return toursIn(tree, userId); }));
    co_await onWorker([tree, userId, copies] {
        const QString gone = copies + ".gone"; // half of them would be taken for all
        removeFolder(gone);
        if (QFileInfo::exists(copies) && !QDir().rename(copies, gone)) throw FileError(copies + ": it can't be moved");
        try {
            TourTreeSwap(tree, userId).finish();
        } catch (const FileError &) {
            QDir().rename(gone, copies);
            throw;
        }
        removeFolder(gone);
    });
}

// Nobody knows any more which of them have changes that are not on the web service. One that it has never had is noticed
// when it lists its tours.
Task<> TourStore::markUploadedTours() {
    const auto list = [tree = documents + "/velquarin/common"] {
        QList<TourKey> uploaded;
        for (const QString &userId : QDir(tree).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
            for (const QString &tourId : QDir(tree + "/" + userId).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
                uploaded << TourKey{userId, tourId};
        return uploaded;
    };
    co_await ledger.addPending(co_await onWorker(list)); // also none: else the next start would know as little
}

Task<> TourStore::ready() {
    co_await *started;
    while (replacement) co_await replacement->task();
}

// ---- reading ----

QString TourStore::folderOf(const TourKey &tour) const { return toursFolder() + "/" + tour.userId + "/" + tour.tourId; }
TourFiles TourStore::asideOf(const TourKey &tour) const {
    return TourFiles(documents + "/velquarin/removed/" + tour.userId + "/" + tour.tourId);
}
KeptCopies TourStore::copiesOf(const TourKey &tour) const {
    return KeptCopies(documents + "/velquarin/common/" + tour.userId + "/" + tour.tourId);
}

TourDeskRef TourStore::deskOf(const TourKey &tour) {
    if (!safePathPart(tour.userId) || !safePathPart(tour.tourId))
        throw ReadError("No folder can have the name of this tour: " + tour.text());
    auto &desk = desks[tour];
    if (!desk) desk = std::make_shared<TourDesk>(TourDesk{.tour = tour});
    return desk;
}

Task<TourRef> TourStore::read(TourDeskRef desk) {
    desk->usedAt = ++ticks;
    while (!desk->isRead) {
        const quint64 revision = desk->revision;
        const auto found = co_await onWorker([files = filesOf(desk->tour)] { return files.read(); });
        if (desk->isRead || desk->revision != revision) continue;
        desk->latest = found.tour;
        desk->listed = {};
        desk->lostLists = found.lostLists;
        desk->included = found.included;
        desk->isOriginalKept = false;
        if (found.included && found.isEdited) {
            desk->included = TourLineage{{desk->nextState()}}.with(*found.included);
            ++desk->revision;
        }
        desk->isRead = true;
        if (!found.problem.isEmpty() && !ledger.isDeleted(desk->tour)) (void)tellOfDamage(desk);
        letGoOfUnused();
    }
    co_return desk->latest;
}

Task<TourRef> TourStore::readListed(TourDeskRef desk) {
    if (!desk->listed) {
        co_await read(desk);
        desk->listed = asListed(desk->latest); // it may have changed since
    }
    co_return desk->listed;
}

void TourStore::letGoOfUnused() {
    QList<TourDesk *> unused;
    for (const TourDeskRef &desk : std::as_const(desks)) {
        const bool isUnused = desk.use_count() == 1 && desk->isWhole() && desk->refused.isEmpty();
        if (isUnused && !ledger.isPending(desk->tour)) unused << desk.get();
    }
    std::ranges::sort(unused, std::greater(), &TourDesk::usedAt);
    for (TourDesk *desk : unused.sliced(std::min(mostInMemory, unused.size()))) {
        if (!desk->listed) desk->listed = asListed(desk->latest);
        const FreedOnWorker<TourRef> old(std::exchange(desk->latest, {}));
        desk->isRead = false;
    }
}

Task<> TourStore::tellOfDamage(TourDeskRef desk) {
    const auto message = [files = filesOf(desk->tour), copies = copiesOf(desk->tour)] {
        return toldOfDamage(files, copies);
    };
    Q_EMIT tourDamaged(desk->tour.userId, co_await onWorker(message));
}

Task<QList<TourRef>> TourStore::readAll(QString userId) {
    if (!safePathPart(userId)) co_return {};
    const auto list = [path = toursFolder() + "/" + userId] {
        return QDir(path).entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::Hidden, QDir::Unsorted);
    };
    const QStringList folders = co_await onWorker(list);
    QList<Task<TourRef>> reading;
    for (const auto &tourId : folders) {
        if (!safePathPart(tourId) || ledger.isDeleted({userId, tourId})) continue;
        if (reading.size() >= mostAtOnce) co_await reading[reading.size() - mostAtOnce];
        reading << readListed(deskOf({userId, tourId}));
    }
    for (const auto &task : reading) co_await task;
    QList<TourRef> tours; // as they are now: some may have changed, come or gone while others were read
    QSet<TourKey> listed;
    const auto add = [&](const TourKey &key) {
        const TourDeskRef desk = desks.value(key);
        if (desk && !desk->listed) desk->listed = asListed(desk->latest);
        if (desk && desk->listed && !listed.contains(key) && !ledger.isDeleted(key)) tours << desk->listed;
        listed << key;
    };
    for (const auto &tourId : folders) add({userId, tourId});
    for (const auto &desk : std::as_const(desks))
        if (desk->tour.userId == userId) add(desk->tour);
    co_return tours;
}

// ---- writing, in the tour's turn ----

Task<> TourStore::makeFolder(TourDeskRef desk) {
    return onWorker([folder = folderOf(desk->tour)] {
        if (!makeOwnFolder(folder + "/data") || !makeOwnFolder(folder + "/contracts"))
            throw FileError(folder + ": it can't be made");
        for (const char *left : {"tour.json", "tourPlans.json", "documents.json", "invoices.json"}) // of a damaged tour
            if (!::setAside(folder + "/" + left)) throw FileError(folder + ": " + left + " can't be set aside");
    });
}

Task<TourRef> TourStore::write(TourDeskRef desk, TourRef tour) {
    std::optional<TourLineage> included = desk->included;
    if (!desk->latest) included.emplace();
    if (included) included = TourLineage{{desk->nextState()}}.with(*included);
    co_await writeFiles(desk, tour, included);
    tourHasChanged(desk, ++ticks);
    co_return tour;
}

Task<> TourStore::writeFiles(TourDeskRef desk, TourRef tour, std::optional<TourLineage> included) {
    co_await onWorker([files = filesOf(desk->tour), tour, included] { files.write(*tour, included); });
    desk->latest = tour;
    desk->listed = {};
    desk->included = included;
    desk->lostLists.clear();
    desk->isRead = true;
}

void TourStore::tourHasChanged(TourDeskRef desk, quint64 at) {
    ++desk->revision;
    desk->changedAt = std::max(desk->changedAt, at);
    Q_EMIT tourStored(desk->tour.userId, desk->latest);
}

Task<> TourStore::markPending(TourDeskRef desk) {
    if (desk->isWhole() && !desk->isOriginalKept) {
        co_await onWorker([copies = copiesOf(desk->tour), tour = desk->latest, included = desk->included,
                           isPending = ledger.isPending(desk->tour)] {
            if (copies.lacksOriginal(included, isPending)) copies.keepOriginal(tour->toMap(), included);
        });
        desk->isOriginalKept = true;
    }
    co_await ledger.addPending({desk->tour});
}

Task<> TourStore::unmarkMissing(TourDeskRef desk) {
    if (!co_await onWorker([files = filesOf(desk->tour)] { return files.isTour(); }))
        co_await ledger.removePending(desk->tour);
}

// ---- tours that go, and may come back ----

Task<bool> TourStore::remove(TourDeskRef desk) {
    const auto remove = [files = filesOf(desk->tour), copies = copiesOf(desk->tour)] {
        if (!files.remove()) return false;
        copies.remove();
        return true;
    };
    if (!co_await onWorker(remove)) co_return false;
    tourIsGone(desk);
    co_return true;
}

Task<bool> TourStore::setAside(TourDeskRef desk) {
    const auto move = [files = filesOf(desk->tour), aside = asideOf(desk->tour)] { return files.moveTo(aside); };
    if (!co_await onWorker(move)) co_return false;
    tourIsGone(desk);
    co_return true;
}

void TourStore::tourIsGone(TourDeskRef desk) {
    desk->latest = desk->listed = {};
    desk->lostLists.clear();
    desk->included.reset();
    desk->isRead = true;
    ++desk->revision;
    desk->changedAt = ++ticks;
    Q_EMIT tourRemoved(desk->tour.userId, desk->tour.tourId);
}

Task<bool> TourStore::bringBack(TourDeskRef desk) {
    const auto move = [files = filesOf(desk->tour), aside = asideOf(desk->tour)] {
        return !files.isTour() && aside.isTour() && aside.moveTo(files);
    };
    if (!co_await onWorker(move)) co_return false;
    desk->isRead = false;
    desk->listed = {};
    ++desk->revision;
    const TourRef tour = co_await read(desk);
    if (tour) Q_EMIT tourStored(desk->tour.userId, tour);
    co_return tour != nullptr;
}

Task<> TourStore::forget(TourDeskRef desk) {
    return onWorker([aside = asideOf(desk->tour), copies = copiesOf(desk->tour)] {
        (void)aside.remove();
        copies.remove();
    });
}

// ---- the web service's copy ----

LocalTour TourStore::local(const TourDesk &desk, Instant now) const {
    return {.id = desk.tour.tourId,
            .tour = desk.latest,
            .lostLists = desk.lostLists,
            .included = desk.included,
            .copies = copiesOf(desk.tour),
            .userId = desk.tour.userId,
            .files = folderOf(desk.tour) + "/contracts",
            .next = desk.nextState(),
            .now = now};
}

Task<bool> TourStore::keep(TourDeskRef desk, quint64 revision, LocalTour local, FreedOnWorker<JoinedTour> joined) {
    if (desk->revision != revision) co_return false;
    if (joined->upload) co_await ledger.addPending({desk->tour});
    if (!desk->latest) co_await makeFolder(desk);
    // Else it would be taken to include the copy that is kept now, also when the program ends before it does.
    if (desk->isWhole() && !desk->included) co_await writeFiles(desk, desk->latest, joined->includedBefore);
    co_await onWorker([local, joined] { joined->keepTheirs(local); });
    const bool hasChanged = joined->tour != desk->latest || !desk->lostLists.isEmpty();
    if (hasChanged) {
        co_await writeFiles(desk, joined->tour, joined->included);
        tourHasChanged(desk, joined->askedAt);
    }
    desk->askedAt = std::max(desk->askedAt, joined->askedAt);
    desk->included = joined->included;
    co_await onWorker([local, joined] { joined->keepSent(local); });
    ++desk->revision;
    if (joined->isInStep) co_await ledger.removePending(desk->tour);
    letGoOfUnused();
    co_return true;
}

Task<> TourStore::forgetSent(TourDeskRef desk) {
    ++desk->revision;
    return onWorker([copies = copiesOf(desk->tour)] { copies.forgetSent(); });
}

// ---- the whole tree ----

Task<> TourStore::replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap) {
    co_await ready();
    const Answer<void> isOver;
    replacement = isOver;
    co_await turns.idle();
    const Task<> replacing = replaceFiles(userId, toUpload, swap);
    co_await replacing.finish();
    QList<TourDeskRef> replaced = desks.values();
    replaced.removeIf([&userId](const TourDeskRef &desk) { return desk->tour.userId != userId; });
    for (const TourDeskRef &desk : std::as_const(replaced)) {
        desk->latest = desk->listed = {};
        desk->isRead = false;
        ++desk->revision;
        desk->changedAt = ++ticks;
    }
    for (const TourDeskRef &desk : std::as_const(replaced)) co_await read(desk);
    replacement.reset();
    isOver.give();
    co_await replacing;
    for (const TourDeskRef &desk : std::as_const(replaced)) {
        if (desk->latest)
            Q_EMIT tourStored(userId, desk->latest);
        else
            Q_EMIT tourRemoved(userId, desk->tour.tourId);
    }
}

Task<> TourStore::replaceFiles(QString userId, QStringList toUpload, TourTreeSwap swap) {
    const auto keysOf = [&userId](const QStringList &tourIds) {
        QList<TourKey> tours;
        for (const QString &tourId : tourIds) tours << TourKey{userId, tourId};
        return tours;
    };
    const QStringList waited = ledger.pendingTours(userId);
    co_await ledger.addPending(keysOf(toUpload)); // while there is a way back: the disk may refuse it
    co_await onWorker([swap] { swap.carryOut(); });
    for (const QString &tourId : waited) // what waited there is gone
        if (!toUpload.contains(tourId)) co_await ledger.removePending({userId, tourId});
    std::exception_ptr problem;
    try {
        co_await finishRestore(userId);
    } catch (const FileError &) {
        problem = std::current_exception();
    }
    if (!problem) co_return;
    co_await onWorker([swap] { swap.undo(); });
    co_await ledger.addPending(keysOf(waited)).finish();
    std::rethrow_exception(problem);
}

#include "moc_tour_store.cpp"
