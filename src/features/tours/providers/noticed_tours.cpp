#include "features/tours/providers/noticed_tours.h"

#include "features/auth/providers/account_providers.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/tour_rights.h"

AsyncValue<TourRefs> noticedTours(Ref &ref) {
    AsyncValue<TourRefs> tours = ref.watch(tourListProvider);
    const auto user = ref.watch(signedInUserProvider);
    if (!tours.hasValue() || !user || user->assignedTours.isEmpty()) return tours;
    const auto settings = ref.watch(settingsProvider).data;
    const auto mainAccountId = ref.watch(selectedGuestMainAccountIdProvider);
    for (auto &tour : *tours.data) {
        if (viewRights(user, tour->id, mainAccountId, settings).seesItinerary) continue;
        Tour told = *tour;
        told.tourPlans.clear();
        if (!visibleTabs(user, tour->id, mainAccountId, settings).contains(TourTab::Plan)) told.reminders.clear();
        tour = shared(std::move(told));
    }
    return tours;
}
