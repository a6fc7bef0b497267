#include "features/tours/data/tour_repository.h"

#include "core/log/debug_print.h"
#include "core/values/ids.h"

TourRepository::TourRepository(Needs given)
    : needs(std::move(given)),
      store(needs.documents),
      found(needs.api, store.toursFolder()),
      uploads(needs, store, found),
      restores(needs, store, found, uploads),
      deletions(needs, store, uploads, restores),
      waiting(needs, store, uploads, deletions) {
    connect(&deletions, &TourDeletions::undone, this, &TourRepository::deletionUndone);
    connect(&store, &TourStore::tourStored, this, &TourRepository::tourStored);
    connect(&store, &TourStore::tourRemoved, this, &TourRepository::tourRemoved);
}

TourRepository::~TourRepository() = default;

// ---- reading ----

Task<TourRef> TourRepository::getTour(QString userId, QString tourId) {
    co_await store.ready();
    if (!safePathPart(userId) || !safePathPart(tourId)) co_return {};
    co_return co_await store.read(store.deskOf({userId, tourId}));
}

Task<QList<TourRef>> TourRepository::getTours(QString userId) {
    co_await store.ready();
    co_return co_await store.readAll(userId);
}

// ---- changing ----

Task<TourRef> TourRepository::change(QString userId, QString tourId, Change change) {
    co_await store.ready();
    const TourDeskRef desk = store.deskOf({userId, tourId});
    const Task<TourRef> task = changeSoon(desk, change);
    if (!isEnding) forgetEnded();
    begun << Begun{desk, change, task};
    co_return co_await task;
}

Task<TourRef> TourRepository::changeSoon(TourDeskRef desk, Change change) {
    if (!co_await store.read(desk)) co_return {};
    co_await restores.loadContents(desk);
    const TourRef changed = co_await store.inTurn(desk, [this, desk, change] { return changeInTurn(desk, change); });
    if (changed && store.ledger.isPending(desk->tour)) (void)uploads.upload(desk);
    co_return changed;
}

Task<TourRef> TourRepository::changeInTurn(TourDeskRef desk, Change change) {
    const TourRef latest = co_await store.read(desk);
    if (!latest) co_return {};
    if (!desk->isWhole()) throw TourNotLoaded();
    const qsizetype earlier = desk->refused.size();
    Tour changed = *latest;
    for (const Change &refused : std::as_const(desk->refused)) changed = refused(std::move(changed));
    changed = change(std::move(changed));
    TourRef stored = latest;
    if (changed != *latest) {
        co_await store.ledger.addPending({desk->tour});
        stored = co_await store.write(desk, shared(std::move(changed)));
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
    co_await store.ready(); // for which others may wait before they begin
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
    co_await store.idle();
    co_await found.idle();
    for (const TourDeskRef &desk : store.knownDesks())
        if (!desk->refused.isEmpty())
            co_await changeSoon(desk, [](const Tour &tour) { return tour; }); // brings the refused ones along
}

Task<TourRef> TourRepository::createTour(QString userId, JsonObject fields, std::optional<QString> ownerId) {
    co_await store.ready();
    const DateTime now = needs.clock->now();
    JsonObject map;
    if (ownerId) map.set("ownerId", *ownerId);
    map.set("createdAt", now.toIso());
    for (const auto &field : fields) map.set(field.key, field.value);
    map.set("isSummary", false); // else one without lists would count as a header
    for (qint64 number = now.milliseconds();; ++number) {
        const TourKey key{userId, "tour_" + QString::number(number)};
        if (store.knownDesk(key)) continue;
        map.set("id", key.tourId);
        const TourDeskRef desk = store.deskOf(key);
        const TourRef tour = shared(Tour::fromMap(map));
        if (!co_await store.inTurn(desk, [this, desk, tour] { return createInTurn(desk, tour); })) continue;
        (void)uploads.upload(desk);
        co_return tour;
    }
}

// None when there is or was another one with this id.
Task<TourRef> TourRepository::createInTurn(TourDeskRef desk, TourRef tour) {
    if (co_await store.read(desk) || store.ledger.isDeleted(desk->tour)) co_return {};
    co_await store.ledger.addPending({desk->tour});
    co_await store.makeFolder(desk);
    co_return co_await store.write(desk, tour);
}

// Nothing may restore the tour between its removal and the mark that it was deleted.
Task<bool> TourRepository::deleteInTurn(TourDeskRef desk) {
    if (!co_await store.setAside(desk) && !co_await store.remove(desk)) co_return false;
    co_await store.ledger.addDeletion({desk->tour, needs.actingUserId()});
    if (store.ledger.isPending(desk->tour)) debugPrint("[DELETE] Removed pending sync for " + desk->tour.tourId);
    co_await store.ledger.removePending(desk->tour);
    co_return true;
}

Task<bool> TourRepository::deleteTour(QString userId, QString tourId) {
    co_await store.ready();
    const TourDeskRef desk = store.deskOf({userId, tourId});
    if (!co_await store.inTurn(desk, [this, desk] { return deleteInTurn(desk); })) {
        debugPrint("Failed to force delete directory: " + store.folderOf(desk->tour));
        co_return false;
    }
    debugPrint("Deleted tour directory: " + store.folderOf(desk->tour));
    (void)deletions.send(desk->tour, TourDeletions::Asked::Now);
    co_return true;
}

// ---- in step with the web service ----

Task<> TourRepository::syncToCloud(QString userId, QString tourId) {
    co_await store.ready();
    const TourDeskRef desk = store.deskOf({userId, tourId});
    if (!co_await store.read(desk)) co_return;
    co_await store.ledger.addPending({desk->tour}).finish();
    co_await uploads.upload(desk);
}

bool TourRepository::isNewerHere(const QString &userId, const QString &tourId, Moment requestedAt) const {
    const TourDeskRef desk = store.knownDesk({userId, tourId});
    return store.ledger.isPending({userId, tourId}) || (desk && desk->changedAt > requestedAt);
}

#include "moc_tour_repository.cpp"
