#include "features/tours/providers/noticed_tours.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/noticed_part.h"
#include "features/tours/providers/workspace_providers.h"

AsyncValue<TourRefs> noticedTours(Ref &ref) {
    AsyncValue<TourRefs> tours = ref.watch(tourListProvider);
    if (!tours.hasValue()) return tours;
    const auto user = ref.watch(signedInUserProvider);
    const ShownAccount shown{ref.watch(viewingGuestToursProvider), ref.watch(selectedGuestMainAccountIdProvider)};
    const auto settings = ref.watch(settingsProvider).data;
    TourRefs noticed;
    for (const auto &tour : *tours.data)
        if (const auto part = noticedPart(*tour, user, shown, settings)) noticed << shared(*part);
    return AsyncValue<TourRefs>::loaded(noticed);
}
