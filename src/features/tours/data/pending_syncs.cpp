#include "features/tours/data/pending_syncs.h"

#include "core/log/debug_print.h"
#include "core/values/ids.h"

namespace {

constexpr std::chrono::minutes betweenTries(5);

} // namespace

PendingSyncs::PendingSyncs(const TourNeeds &needs, TourStore &store, TourUploads &uploads, TourDeletions &deletions)
    : needs(needs), store(store), uploads(uploads), deletions(deletions) {
    connect(&uploads, &TourUploads::failedForNow, this, &PendingSyncs::tryAgainLater);
    connect(&deletions, &TourDeletions::failedForNow, this, &PendingSyncs::tryAgainLater);
    if (needs.connectivity)
        connect(needs.connectivity.get(), &Connectivity::changed, this, &PendingSyncs::networkChanged);
}

void PendingSyncs::networkChanged(const Connections &connections) {
    if (connections == lastConnections) return;
    lastConnections = connections;
    if (hasNetwork(connections)) (void)process();
}

// The web service may have been away for a while, of which no change of the network tells.
Task<> PendingSyncs::tryAgainLater() {
    if (std::exchange(isToTryAgain, true)) co_return;
    co_await needs.clock->delay(betweenTries);
    isToTryAgain = false;
    co_await process();
}

Task<> PendingSyncs::process() {
    co_await store.ready();
    const QString userId = needs.signedInUserId();
    const QStringList waiting = store.ledger.pendingTours(userId);
    const QList<TourDeletion> deleted = store.ledger.deletionsToSend(userId);
    if (userId.isEmpty() || (waiting.isEmpty() && deleted.isEmpty())) co_return;
    debugPrint(QStringLiteral("[SYNC] 📶 Connectivity restored. Processing %1 pending syncs for user %2...")
                   .arg(waiting.size())
                   .arg(userId));
    for (const auto &tourId : waiting) {
        if (!needs.isSignedIn(userId)) co_return;
        if (safePathPart(tourId)) co_await uploads.upload(store.cachedTour({userId, tourId}));
    }
    for (const auto &deletion : deleted) co_await deletions.send(deletion.tour, TourDeletions::Asked::Earlier);
}
