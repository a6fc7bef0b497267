#include "features/auth/providers/account_providers.h"

#include "core/utils/read_only_utils.h"
#include "features/auth/providers/auth_state_notifier.h"

void enterAccount(Scope &scope, std::optional<QString> mainAccountId) {
    scope.together([&] {
        scope.write(selectedTourIdProvider, {});
        scope.write(activeTourIdProvider, {});
        scope.write(selectedGuestMainAccountIdProvider, mainAccountId);
        scope.write(viewingGuestToursProvider, mainAccountId.has_value());
    });
}

QString targetUserId(Ref &ref) {
    const auto user = ref.watch(signedInUserProvider);
    const QString activeTourId = ref.watch(activeTourIdProvider);
    const bool viewingGuestTours = ref.watch(viewingGuestToursProvider);
    const auto mainAccountId = ref.watch(selectedGuestMainAccountIdProvider);
    if (!user) return {};
    if (viewingGuestTours && mainAccountId) return *mainAccountId;
    const QString mainUserId = user->mainUserId.value_or(QString());
    return isGuestForTour(user, activeTourId) && !mainUserId.isEmpty() ? mainUserId : user->id;
}
