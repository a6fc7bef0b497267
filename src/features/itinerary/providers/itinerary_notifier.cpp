#include "features/itinerary/providers/itinerary_notifier.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/itinerary/domain/plan_changes.h"
#include "features/tours/providers/tour_notifier.h"

ItineraryNotifier::ItineraryNotifier(Ref &ref, QString tourId) : Notifier(ref, {}), tourId(std::move(tourId)) {
    ref.watch(signedInUserIdProvider); // the next user begins with nothing set aside
}

void ItineraryNotifier::started() {
    scope.listen(tourProvider(tourId), this, [this](auto &&, auto &&) { show(); });
    show();
}

void ItineraryNotifier::show() {
    const auto tour = scope.read(tourProvider(tourId));
    if (!tour.hasValue()) return setState({.data = {}, .error = tour.error, .loading = tour.loading});
    Itineraries itineraries{.savedTourPlans = (*tour.data)->tourPlans};
    const auto latest = currentPlan(itineraries.savedTourPlans);
    if (latest && !(setAside && latest->createdAt.isSameMoment(*setAside)))
        itineraries.currentTourPlan = itineraries.savedTourPlans.takeLast();
    setState(State::loaded(std::move(itineraries)));
}

Task<TourOutcome> ItineraryNotifier::setActiveTourPlan(int position) {
    const auto archive = state().value().savedTourPlans;
    if (position < 0 || position >= archive.size()) co_return {{}, "This itinerary is no longer in the archive."};
    setAside.reset();
    show();
    co_return co_await scope.notifier(tourProvider(tourId)).change([madeAt = archive[position]->createdAt](Tour tour) {
        return withPlanInUse(std::move(tour), madeAt);
    });
}

void ItineraryNotifier::prepareForNewItinerary() {
    const auto current = state().value().currentTourPlan;
    if (!current) return;
    setAside = current->createdAt;
    show();
}
