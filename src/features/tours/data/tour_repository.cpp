#include "features/tours/data/tour_repository.h"

#include "core/async/in_time.h"
#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/values/ids.h"
#include "features/tours/data/pending_syncs.h"

namespace {

constexpr std::chrono::seconds longestWait(5); // of somebody who has something else to do

} // namespace

struct TourRepository::Parts {
    explicit Parts(const Needs &needs)
        : store(needs.documents),
          venueFiles(needs.api, store.toursFolder()),
          uploads(needs, store, venueFiles),
          restores(needs, store, venueFiles, uploads),
          deletions(needs, store, uploads, restores),
          waiting(needs, store, uploads, deletions) {}
    TourStore store;
    VenueFiles venueFiles;
    TourUploads uploads;
    TourRestores restores;
    TourDeletions deletions;
    PendingSyncs waiting;
};

TourRepository::TourRepository(Needs given) : needs(std::move(given)), parts(std::make_unique<Parts>(needs)) {
    connect(&parts->store, &TourStore::tourStored, this, &TourRepository::tourStored);
    connect(&parts->store, &TourStore::tourRemoved, this, &TourRepository::tourRemoved);
    connect(&parts->store, &TourStore::tourDamaged, this, &TourRepository::tourDamaged);
    connect(&parts->deletions, &TourDeletions::arrived, this, &TourRepository::deletionArrived);
    connect(&parts->deletions, &TourDeletions::undone, this, &TourRepository::deletionUndone);
    connect(&parts->restores, &TourRestores::deletionUndone, this, &TourRepository::deletionUndone);
    connect(&parts->uploads, &TourUploads::refused, this, &TourRepository::changesRefused);
    connect(&parts->uploads, &TourUploads::deletedByOwner, this, &TourRepository::deletedByOwner);
    connect(&parts->restores, &TourRestores::refused, this, &TourRepository::newsRefused);
}

TourRepository::~TourRepository() = default;

QString TourRepository::getToursDirectory(const QString &userId) const {
    return parts->store.toursFolder() + "/" + userId;
}
VenueFiles &TourRepository::venueFiles() { return parts->venueFiles; }

// ---- reading ----

Task<TourRef> TourRepository::getTour(QString userId, QString tourId) {
    co_await parts->store.ready();
    if (!safePathPart(userId) || !safePathPart(tourId)) co_return {};
    co_return co_await parts->store.read(parts->store.cachedTour({userId, tourId}));
}

Task<QList<TourRef>> TourRepository::getTours(QString userId) {
    co_await parts->store.ready();
    const QList<TourRef> tours = co_await parts->store.readAll(userId);
    (void)parts->uploads.tidyUp();
    co_return tours;
}

// ---- changing ----

Task<TourRef> TourRepository::change(QString userId, QString tourId, Change change) {
    co_await parts->store.ready();
    const CachedTourRef cached = parts->store.cachedTour({userId, tourId});
    const Task<TourRef> task = changeSoon(cached, change);
    if (!isEnding) forgetEnded();
    begun << Begun{cached, change, task};
    co_return co_await task;
}

Task<TourRef> TourRepository::changeSoon(CachedTourRef cached, Change change) {
    if (!co_await parts->store.read(cached)) co_return {};
    co_await parts->restores.loadContents(cached);
    const TourRef changed =
        co_await parts->store.inTurn(cached, [this, cached, change] { return changeInTurn(cached, change); });
    if (changed && parts->store.ledger.isPending(cached->key)) (void)parts->uploads.uploadSoon(cached);
    co_return changed;
}

Task<TourRef> TourRepository::changeInTurn(CachedTourRef cached, Change change) {
    const TourRef latest = co_await parts->store.read(cached);
    if (!latest) co_return {};
    if (!cached->isWhole()) throw TourNotLoaded();
    const qsizetype earlier = cached->refused.size();
    Tour changed = *latest;
    for (const Change &refused : std::as_const(cached->refused)) changed = refused(std::move(changed));
    changed = change(std::move(changed));
    TourRef stored = latest;
    if (changed != *latest) {
        co_await parts->store.markPending(cached);
        stored = co_await parts->store.write(cached, shared(std::move(changed)));
    }
    cached->refused.remove(0, earlier);
    co_return stored;
}

void TourRepository::forgetEnded() { // whoever asked for them knows how they went
    begun.removeIf([](const Begun &each) { return each.task.ready(); });
}

Task<> TourRepository::written() {
    forgetEnded();
    isEnding = true;
    co_await parts->store.ready(); // for which others may wait before they begin
    while (!begun.isEmpty()) {
        const Begun next = begun.takeFirst();
        co_await next.task.finish();
        try {
            (void)next.task.result();
        } catch (const std::exception &) {
            next.cached->refused << next.change;
        }
    }
    isEnding = false;
    co_await parts->store.idle();
    co_await parts->venueFiles.idle();
    for (const CachedTourRef &cached : parts->store.knownTours())
        if (!cached->refused.isEmpty())
            co_await changeSoon(cached, [](const Tour &tour) { return tour; }); // brings the refused ones along
}

Task<TourRef> TourRepository::createTour(QString userId, JsonObject fields, std::optional<QString> ownerId) {
    co_await parts->store.ready();
    const Instant now = needs.clock->instant();
    JsonObject map;
    if (ownerId) map.set("ownerId", *ownerId);
    map.set("createdAt", DateTime(now).toIso());
    for (const auto &field : fields) map.set(field.key, field.value);
    map.set("isSummary", false); // else one without lists would count as a header
    for (qint64 number = now.milliseconds();; ++number) {
        const TourKey key{userId, "tour_" + QString::number(number)};
        if (parts->store.knownTour(key)) continue;
        map.set("id", key.tourId);
        const CachedTourRef cached = parts->store.cachedTour(key);
        const TourRef tour = shared(Tour::fromMap(map));
        if (!co_await parts->store.inTurn(cached, [this, cached, tour] { return createInTurn(cached, tour); }))
            continue;
        (void)parts->uploads.upload(cached);
        co_return tour;
    }
}

// None when there is or was another one with this id.
Task<TourRef> TourRepository::createInTurn(CachedTourRef cached, TourRef tour) {
    if (co_await parts->store.read(cached) || parts->store.ledger.isDeleted(cached->key)) co_return {};
    co_await parts->store.ledger.addPending({cached->key});
    co_await parts->store.makeFolder(cached);
    co_return co_await parts->store.write(cached, tour);
}

// Nothing may restore the tour between its removal and the mark that it was deleted.
Task<bool> TourRepository::deleteInTurn(CachedTourRef cached) {
    const bool isGone = !co_await parts->store.read(cached) && parts->store.ledger.isDeleted(cached->key);
    if (isGone) co_return true; // what is kept of it tells that the user has seen all of it
    if (!co_await parts->store.setAside(cached) && !co_await parts->store.remove(cached)) co_return false;
    co_await parts->store.ledger.addDeletion({cached->key, needs.actingUserId()});
    if (parts->store.ledger.isPending(cached->key))
        debugPrint("[DELETE] Removed pending sync for " + cached->key.tourId);
    co_await parts->store.ledger.removePending(cached->key);
    co_return true;
}

Task<bool> TourRepository::deleteTour(QString userId, QString tourId) {
    co_await parts->store.ready();
    const CachedTourRef cached = parts->store.cachedTour({userId, tourId});
    if (!co_await parts->store.inTurn(cached, [this, cached] { return deleteInTurn(cached); })) {
        debugPrint("Failed to force delete directory: " + parts->store.folderOf(cached->key));
        co_return false;
    }
    debugPrint("Deleted tour directory: " + parts->store.folderOf(cached->key));
    (void)parts->deletions.send(cached->key, TourDeletions::Asked::Now);
    co_return true;
}

// ---- in step with the web service ----

Task<> TourRepository::syncToCloud(QString userId, QString tourId) {
    co_await parts->store.ready();
    const CachedTourRef cached = parts->store.cachedTour({userId, tourId});
    if (!co_await parts->store.read(cached)) co_return;
    co_await parts->store.inTurn(cached, [this, cached] { return parts->store.markPending(cached); }).finish();
    co_await parts->uploads.upload(cached);
}

TourRepository::Moment TourRepository::moment() { return parts->store.moment(); }

Task<QSet<QString>> TourRepository::toursThere(QString userId) {
    co_await parts->store.ready();
    QSet<QString> there;
    for (const TourRef &tour : co_await parts->store.readAll(userId)) {
        const TourKey key{userId, tour->id};
        const auto wasThere = [copies = parts->store.copiesOf(key)] { return copies.wasThere(); };
        const bool mayBeNew = !tour->isSummary && parts->store.ledger.isPending(key);
        if (!mayBeNew || co_await onWorker(wasThere)) there << tour->id;
    }
    co_return there;
}

Task<> TourRepository::processPendingSyncs() { return parts->waiting.process(); }

Task<> TourRepository::sendChanges() {
    co_await inTime(*this, parts->uploads.uploadWaiting(), needs.clock->delay(longestWait));
}

bool TourRepository::isInStep(const QString &userId) const {
    return parts->store.ledger.pendingTours(userId).isEmpty() &&
           parts->store.ledger.deletionsToSend(userId).isEmpty() && !parts->restores.isOutdated(userId);
}

Task<> TourRepository::deletionWasRead(QString userId, QString tourId) {
    const CachedTourRef cached = parts->store.cachedTour({userId, tourId});
    co_await parts->store.inTurn(cached, [this, cached] { return parts->store.unmarkMissing(cached); });
}

Task<> TourRepository::idle() { return parts->store.idle(); }

Task<> TourRepository::restoreFromSync(QString userId, Json::List tours, bool removeMissing, Moment requestedAt) {
    return parts->restores.restoreFromSync(userId, tours, removeMissing, requestedAt);
}

Task<> TourRepository::refreshTour(QString userId, QString tourId) {
    return parts->restores.refreshTour(userId, tourId);
}

Task<> TourRepository::fetchNews(QString userId, QString tourId) {
    co_await inTime(*this, refreshTour(userId, tourId), needs.clock->delay(longestWait));
}

Task<TourRef> TourRepository::ensureTourDetailsLoaded(QString userId, QString tourId) {
    return parts->restores.ensureTourDetailsLoaded(userId, tourId);
}

Task<> TourRepository::replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap) {
    return parts->store.replaceTours(userId, toUpload, swap);
}

Task<> TourRepository::prepareBackup(QString userId, QStringList guestsTours) {
    return parts->store.prepareBackup(userId, guestsTours);
}

#include "moc_tour_repository.cpp"
