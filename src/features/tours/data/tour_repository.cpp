#include "features/tours/data/tour_repository.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/values/ids.h"
#include "features/tours/data/pending_syncs.h"

namespace {

constexpr std::chrono::seconds longestFarewell(5);

} // namespace

struct TourRepository::Parts : QObject { // so that what still waits when the program ends goes with them
    explicit Parts(const Needs &needs)
        : store(needs.documents),
          venueFiles(needs.api, store.toursFolder()),
          uploads(needs, store, venueFiles),
          restores(needs, store, venueFiles, uploads),
          deletions(needs, store, uploads, restores),
          waiting(needs, store, uploads, deletions) {}

    Task<> giveAfter(Task<> work, Answer<void> end) {
        co_await work.finish();
        end.give();
    }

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
    co_return co_await parts->store.read(parts->store.deskOf({userId, tourId}));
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
    const TourDeskRef desk = parts->store.deskOf({userId, tourId});
    const Task<TourRef> task = changeSoon(desk, change);
    if (!isEnding) forgetEnded();
    begun << Begun{desk, change, task};
    co_return co_await task;
}

Task<TourRef> TourRepository::changeSoon(TourDeskRef desk, Change change) {
    if (!co_await parts->store.read(desk)) co_return {};
    co_await parts->restores.loadContents(desk);
    const TourRef changed =
        co_await parts->store.inTurn(desk, [this, desk, change] { return changeInTurn(desk, change); });
    if (changed && parts->store.ledger.isPending(desk->tour)) (void)parts->uploads.uploadSoon(desk);
    co_return changed;
}

Task<TourRef> TourRepository::changeInTurn(TourDeskRef desk, Change change) {
    const TourRef latest = co_await parts->store.read(desk);
    if (!latest) co_return {};
    if (!desk->isWhole()) throw TourNotLoaded();
    const qsizetype earlier = desk->refused.size();
    Tour changed = *latest;
    for (const Change &refused : std::as_const(desk->refused)) changed = refused(std::move(changed));
    changed = change(std::move(changed));
    TourRef stored = latest;
    if (changed != *latest) {
        co_await parts->store.markPending(desk);
        stored = co_await parts->store.write(desk, shared(std::move(changed)));
    }
    desk->refused.remove(0, earlier);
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
            next.desk->refused << next.change;
        }
    }
    isEnding = false;
    co_await parts->store.idle();
    co_await parts->venueFiles.idle();
    for (const TourDeskRef &desk : parts->store.knownDesks())
        if (!desk->refused.isEmpty())
            co_await changeSoon(desk, [](const Tour &tour) { return tour; }); // brings the refused ones along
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
        if (parts->store.knownDesk(key)) continue;
        map.set("id", key.tourId);
        const TourDeskRef desk = parts->store.deskOf(key);
        const TourRef tour = shared(Tour::fromMap(map));
        if (!co_await parts->store.inTurn(desk, [this, desk, tour] { return createInTurn(desk, tour); })) continue;
        (void)parts->uploads.upload(desk);
        co_return tour;
    }
}

// None when there is or was another one with this id.
Task<TourRef> TourRepository::createInTurn(TourDeskRef desk, TourRef tour) {
    if (co_await parts->store.read(desk) || parts->store.ledger.isDeleted(desk->tour)) co_return {};
    co_await parts->store.ledger.addPending({desk->tour});
    co_await parts->store.makeFolder(desk);
    co_return co_await parts->store.write(desk, tour);
}

// Nothing may restore the tour between its removal and the mark that it was deleted.
Task<bool> TourRepository::deleteInTurn(TourDeskRef desk) {
    const bool isGone = !co_await parts->store.read(desk) && parts->store.ledger.isDeleted(desk->tour);
    if (isGone) co_return true; // what is kept of it tells that the user has seen all of it
    if (!co_await parts->store.setAside(desk) && !co_await parts->store.remove(desk)) co_return false;
    co_await parts->store.ledger.addDeletion({desk->tour, needs.actingUserId()});
    if (parts->store.ledger.isPending(desk->tour)) debugPrint("[DELETE] Removed pending sync for " + desk->tour.tourId);
    co_await parts->store.ledger.removePending(desk->tour);
    co_return true;
}

Task<bool> TourRepository::deleteTour(QString userId, QString tourId) {
    co_await parts->store.ready();
    const TourDeskRef desk = parts->store.deskOf({userId, tourId});
    if (!co_await parts->store.inTurn(desk, [this, desk] { return deleteInTurn(desk); })) {
        debugPrint("Failed to force delete directory: " + parts->store.folderOf(desk->tour));
        co_return false;
    }
    debugPrint("Deleted tour directory: " + parts->store.folderOf(desk->tour));
    (void)parts->deletions.send(desk->tour, TourDeletions::Asked::Now);
    co_return true;
}

// ---- in step with the web service ----

Task<> TourRepository::syncToCloud(QString userId, QString tourId) {
    co_await parts->store.ready();
    const TourDeskRef desk = parts->store.deskOf({userId, tourId});
    if (!co_await parts->store.read(desk)) co_return;
    co_await parts->store.inTurn(desk, [this, desk] { return parts->store.markPending(desk); }).finish();
    co_await parts->uploads.upload(desk);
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
    const Answer<void> isOver;
    (void)parts->giveAfter(parts->uploads.uploadWaiting(), isOver);
    (void)parts->giveAfter(needs.clock->delay(longestFarewell), isOver);
    co_await isOver.task();
}

bool TourRepository::isInStep(const QString &userId) const {
    return parts->store.ledger.pendingTours(userId).isEmpty() &&
           parts->store.ledger.deletionsToSend(userId).isEmpty() && !parts->restores.isOutdated(userId);
}

Task<> TourRepository::deletionWasRead(QString userId, QString tourId) {
    const TourDeskRef desk = parts->store.deskOf({userId, tourId});
    co_await parts->store.inTurn(desk, [this, desk] { return parts->store.unmarkMissing(desk); });
}

Task<> TourRepository::idle() { return parts->store.idle(); }

Task<> TourRepository::restoreFromSync(QString userId, Json::List tours, bool removeMissing, Moment requestedAt) {
    return parts->restores.restoreFromSync(userId, tours, removeMissing, requestedAt);
}

Task<> TourRepository::refreshTour(QString userId, QString tourId) {
    return parts->restores.refreshTour(userId, tourId);
}

Task<TourRef> TourRepository::ensureTourDetailsLoaded(QString userId, QString tourId) {
    return parts->restores.ensureTourDetailsLoaded(userId, tourId);
}

Task<> TourRepository::replaceTours(QString userId, QStringList toUpload, TourTreeSwap swap) {
    return parts->store.replaceTours(userId, toUpload, swap);
}

#include "moc_tour_repository.cpp"
