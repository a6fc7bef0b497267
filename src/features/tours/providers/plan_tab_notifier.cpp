#include "features/tours/providers/plan_tab_notifier.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

QString inWords(const std::exception &error) { return QString::fromUtf8(error.what()); }

auto madeAt(const DateTime &moment) {
    return [moment](const Shared<TourPlan> &plan) { return plan->createdAt.isSameMoment(moment); };
}

} // namespace

PlanTabNotifier::PlanTabNotifier(Ref &ref, QString tourId)
    : Notifier(ref, {}), tourId(std::move(tourId)), repository(ref.read(tourRepositoryProvider)) {}

void PlanTabNotifier::started() {
    connect(repository.get(), &TourRepository::tourStored, this,
            [this](const QString &userId, const Shared<Tour> &tour) {
                if (tour->id == tourId && userId == scope.read(signedInUserIdProvider)) showTour(*tour);
            });
    scope.listen(lastSyncTimestampProvider, this, [this](const auto &, const auto &) { (void)loadInitialData(); });
    scope.listen(signedInUserIdProvider, this, [this](const QString &, const QString &) {
        setState({});
        (void)loadInitialData();
    });
    (void)loadInitialData();
}

// ---- loading ----

void PlanTabNotifier::showTour(const Tour &tour) {
    showChoices(tour);
    storedPlan = tour.tourPlans.isEmpty() ? nullptr : tour.tourPlans.last();
    change([&](PlanTabState &state) {
        state.savedTourPlans = tour.tourPlans;
        state.currentTourPlan = {};
        if (!isBeginningAnew && !tour.tourPlans.isEmpty()) state.currentTourPlan = state.savedTourPlans.takeLast();
    });
}

// What the user ticked since stays ticked, unless the stored choices are others now.
void PlanTabNotifier::showChoices(const Tour &tour) {
    const ResearchChoices choices = ResearchChoices::of(tour.notes);
    const bool isKnown = choices == shownChoices && tour.primaryArtistSlugs == shownSlugs;
    if (std::exchange(hasShownChoices, true) && isKnown) return;
    shownChoices = choices;
    shownSlugs = tour.primaryArtistSlugs;
    change([&](PlanTabState &state) {
        state.enabledArtistSlugs = tour.primaryArtistSlugs;
        state.enabledCityNames = choices.cities;
        state.searchedCityNames = choices.searchedCities;
        state.wizardSelectedVenueTypes = choices.venueTypes;
        state.wizardIncludeUnknownVenueTypes = choices.includesUnknownTypes;
    });
}

Task<> PlanTabNotifier::loadVenues(QString userId) {
    const auto tour = co_await repository->getTour(userId, tourId);
    if (!tour) co_return;
    const auto venues = co_await repository->venueFiles().processVenueData(userId, tour);
    if (!isStopped && userId == scope.read(signedInUserIdProvider))
        change([&venues](PlanTabState &state) { state.venueSummary = venues; });
}

Task<> PlanTabNotifier::loadInitialData() {
    isStopped = false;
    const QString userId = scope.read(signedInUserIdProvider);
    change([&userId](PlanTabState &state) {
        state.isLoading = !userId.isEmpty();
        state.errorMessage.clear();
        if (userId.isEmpty()) state.venueSummary.clear();
    });
    if (userId.isEmpty()) co_return;
    QString problem;
    try {
        co_await repository->ensureTourDetailsLoaded(userId, tourId);
        co_await loadVenues(userId);
        const auto tour = co_await repository->getTour(userId, tourId); // as it is by now
        if (isStopped || userId != scope.read(signedInUserIdProvider)) co_return;
        if (tour) showTour(*tour);
    } catch (const std::exception &error) {
        problem = inWords(error);
    }
    if (isStopped || userId != scope.read(signedInUserIdProvider)) co_return;
    change([&problem](PlanTabState &state) {
        state.isLoading = false;
        state.errorMessage = problem;
    });
    if (problem.isEmpty()) (void)syncTourDataInBackground();
}

Task<> PlanTabNotifier::syncTourDataInBackground() {
    const QString userId = scope.read(signedInUserIdProvider);
    if (userId.isEmpty()) co_return;
    try {
        const auto requestedAt = repository->moment();
        const JsonObject theirs = co_await scope.read(apiProvider<TourApi>)->fetchFullTour(tourId);
        if (userId != scope.read(signedInUserIdProvider)) co_return;
        co_await repository->restoreFromSync(userId, {theirs}, false, requestedAt);
        co_await loadVenues(userId);
    } catch (const std::exception &error) {
        debugPrint("[PlanTabNotifier] Background sync failed: " + inWords(error));
    }
}

void PlanTabNotifier::stopAllActions() {
    isStopped = true;
    change([](PlanTabState &state) {
        state.agentStatus = "Process stopped by user.";
        state.isCollectingData = state.isFetchingCapacities = state.isFetchingLocations = false;
    });
}

// ---- itineraries ----

Task<> PlanTabNotifier::changePlans(std::function<Records<TourPlan>(Records<TourPlan>)> changed) {
    const QString userId = scope.read(signedInUserIdProvider);
    if (userId.isEmpty()) co_return;
    QString problem;
    try {
        co_await repository->change(userId, tourId, [changed](Tour tour) {
            tour.tourPlans = changed(tour.tourPlans);
            return tour;
        });
    } catch (const std::exception &error) {
        problem = "The itinerary could not be saved: " + inWords(error);
    }
    if (!problem.isEmpty()) change([&problem](PlanTabState &state) { state.transientError = problem; });
}

Task<> PlanTabNotifier::setActiveTourPlan(int position) {
    if (position < 0 || position >= state().savedTourPlans.size()) co_return;
    isBeginningAnew = false;
    co_await changePlans([isChosen = madeAt(state().savedTourPlans[position]->createdAt)](Records<TourPlan> plans) {
        const auto chosen = std::find_if(plans.begin(), plans.end(), isChosen);
        if (chosen != plans.end()) std::rotate(chosen, chosen + 1, plans.end());
        return plans;
    });
    if (const auto tour = co_await repository->getTour(scope.read(signedInUserIdProvider), tourId)) showTour(*tour);
}

Task<> PlanTabNotifier::prepareForNewItinerary() {
    if (!state().currentTourPlan) co_return;
    co_await saveCurrentPlans();
    isBeginningAnew = true;
    change([](PlanTabState &state) {
        if (state.currentTourPlan) state.savedTourPlans << std::exchange(state.currentTourPlan, nullptr);
    });
}

Task<> PlanTabNotifier::saveCurrentPlans() {
    const auto plan = state().currentTourPlan;
    if (!plan || plan == storedPlan) co_return; // by now there may be a newer one
    isBeginningAnew = false;
    co_await changePlans([plan](Records<TourPlan> plans) {
        const auto stored = std::find_if(plans.begin(), plans.end(), madeAt(plan->createdAt));
        if (stored == plans.end())
            plans << plan;
        else
            *stored = plan;
        return plans;
    });
}

// ---- the rest ----

Task<> PlanTabNotifier::updateTourNote(QString userId, QString title, QString content) {
    co_await repository->change(userId, tourId, [note = TourNote{.title = title}, content](const Tour &tour) {
        return withNoteContent(tour, note, content);
    });
}

void PlanTabNotifier::updateVenueInState(const QString &key, const Venue &venue) {
    for (const auto &tour : scope.read(tourListProvider).value())
        if (tour->id == tourId)
            return scope.notifier(tourListProvider).updateSingleTourInState(shared(withSavedVenue(*tour, key, venue)));
}

void PlanTabNotifier::dismissError() {
    if (!state().transientError.isEmpty()) change([](PlanTabState &state) { state.transientError.clear(); });
}
