#include "features/tours/providers/tour_notifier.h"

#include "core/log/debug_print.h"
#include "core/providers/last_return_provider.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"

TourNotifier::TourNotifier(Ref &ref, const QString &tourId)
    : Notifier(ref, {}),
      repository(ref.read(tourRepositoryProvider).get()),
      userId(ref.watch(signedInUserIdProvider)),
      tourId(tourId) {}

void TourNotifier::started() {
    connect(repository, &TourRepository::tourStored, this, [this](const QString &user, const Shared<Tour> &tour) {
        if (user != userId || tour->id != tourId || tour->isSummary) return;
        pending.removeIf([](const auto &each) { return each->isStoring; });
        stored = tour;
        show();
    });
    scope.listen(lastSyncTimestampProvider, this, [this](auto &&, auto &&) { (void)load(); });
    scope.listen(lastReturnProvider, this, [this](auto &&, auto &&) { (void)open(); });
    (void)open();
}

Task<> TourNotifier::open() {
    co_await load();
    if (stored) co_await syncTourDataInBackground();
}

Task<> TourNotifier::load() {
    const auto tour = userId.isEmpty() ? nullptr : co_await repository->ensureTourDetailsLoaded(userId, tourId);
    if (tour && !tour->isSummary) {
        stored = tour;
        show();
    } else if (!state().hasValue()) {
        setState(State::failed("The whole tour isn't on this computer yet. Connect to the internet, see that the disk "
                               "has room, and open it again."));
    }
}

Task<> TourNotifier::syncTourDataInBackground() {
    try {
        co_await repository->refreshTour(userId, tourId);
    } catch (const std::exception &error) {
        debugPrint("[TourNotifier] Background sync failed: " + QString::fromUtf8(error.what()));
    }
}

void TourNotifier::show() {
    if (!stored) return;
    if (pending.isEmpty()) return setState(State::loaded(stored));
    Tour tour = *stored;
    for (const auto &each : std::as_const(pending)) tour = each->change(std::move(tour));
    setState(State::loaded(shared(std::move(tour))));
}

Task<TourOutcome> TourNotifier::change(Change change) {
    if (userId.isEmpty() || !repository) co_return {{}, "Please sign in first."};
    const auto mine = std::make_shared<Pending>(change);
    pending << mine;
    show();
    const TourOutcome outcome = co_await outcomeOf(repository->change(userId, tourId, [mine](const Tour &latest) {
        mine->isStoring = true;
        return mine->change(latest);
    }));
    if (pending.removeAll(mine)) show(); // refused, or without an effect
    co_return outcome;
}

std::shared_ptr<TourNotifier> TourNotifier::keep(Scope &scope, const QString &tourId) {
    return std::static_pointer_cast<TourNotifier>(scope.notifier(tourProvider(tourId)).shared_from_this());
}
