#include "features/tours/data/missing_tours.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "features/tours/data/answered_tour.h"

// An empty list is more often a fault than true, and an entry without an id may be any tour. Such a list is not
// believed: each tour that it lacks is asked for.
Task<> MissingTours::setAside(QString userId, Json::List listed, quint64 requestedAt) {
    QSet<QString> ids;
    for (const Json &tour : listed) ids << idOf(tour);
    const bool isClear = !ids.isEmpty() && !ids.contains(QString());
    for (const TourRef &tour : co_await store.readAll(userId)) {
        const TourKey key{userId, tour->id};
        if (ids.contains(tour->id) || (!isClear && co_await isThere(key))) continue;
        if (!needs.isSignedIn(userId)) co_return;
        const CachedTourRef cached = store.cachedTour(key);
        const auto setAside = [this, cached, requestedAt] { return setAsideInTurn(cached, requestedAt); };
        co_await store.inTurn(cached, setAside).finish(); // what the disk refuses is tried with the next list
    }
}

// True also when nobody can tell.
Task<bool> MissingTours::isThere(TourKey tour) {
    try {
        co_await needs.api->fetchFullTour(tour.tourId);
    } catch (const HttpFailure &failure) {
        co_return failure.status() != 404 && failure.status() != 403;
    } catch (const std::exception &) {
        co_return true;
    }
    co_return true;
}

Task<> MissingTours::setAsideInTurn(CachedTourRef cached, quint64 requestedAt) {
    const QString tourId = cached->key.tourId;
    if (cached->changedAt > requestedAt) co_return;
    if (store.ledger.isPending(cached->key)) {
        debugPrint(
            QStringLiteral("[SYNC] Skipping deletion of local tour \"%1\" because it has a pending sync.").arg(tourId));
        co_return;
    }
    const auto wasThere = [copies = store.copiesOf(cached->key)] { return copies.wasThere(); };
    co_await store.read(cached);
    if (cached->isWhole() && !co_await onWorker(wasThere)) { // nobody can have deleted it there
        co_await store.ledger.addPending({cached->key});
        co_return;
    }
    debugPrint(
        QStringLiteral("[SYNC] 🗑️ Removing local tour \"%1\" — deleted from cloud by another device.").arg(tourId));
    (void)co_await store.setAside(cached);
}
