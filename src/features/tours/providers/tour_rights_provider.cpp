#include "features/tours/providers/tour_rights_provider.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

bool mayCreateHere(Creation what, Ref &ref) {
    const ShownAccount shown{ref.watch(viewingGuestToursProvider), ref.watch(selectedGuestMainAccountIdProvider)};
    return mayCreate(what, ref.watch(signedInUserProvider), shown);
}

} // namespace

TourRights rightsOfUser(Ref &ref, const QString &tourId) {
    const auto user = ref.watch(signedInUserProvider);
    const auto settings = ref.watch(settingsProvider).data;
    const auto mainAccountId = ref.watch(selectedGuestMainAccountIdProvider);
    const ShownTabs tabs = visibleTabs(user, tourId, mainAccountId, settings);
    return {.tabs = tabs,
            .views = viewRights(user, tourId, mainAccountId, settings),
            .isReadOnly = mayOnlyLook(user, tourId, mainAccountId, settings),
            .firstTab = indexOfTab(tabs, tabToOpen(user, tourId, settings))};
}

QStringList rightsReport(Ref &ref) {
    const auto user = ref.watch(signedInUserProvider);
    const QString tourId = ref.watch(activeTourIdProvider);
    return user ? describeRights(*user, tourId, ref.watch(tourRightsProvider(tourId)).tabs,
                                 ref.watch(settingsProvider).data)
                : QStringList();
}

bool canCreateTour(Ref &ref) { return mayCreateHere(Creation::Tour, ref); }
bool canCreateArtist(Ref &ref) { return mayCreateHere(Creation::Artist, ref); }
