#include "features/workspace/providers/dashboard_provider.h"

#include "core/providers/today_notifier.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"

Dashboard dashboardOfUser(Ref &ref) {
    return dashboardOf({.user = ref.watch(signedInUserProvider),
                        .settings = ref.watch(settingsProvider).data,
                        .mainAccountId = ref.watch(selectedGuestMainAccountIdProvider),
                        .tours = ref.watch(tourListProvider),
                        .generation = ref.watch(backgroundTourProvider),
                        .today = ref.watch(todayProvider),
                        .monthAndYear = ref.watch(monthYearFormatProvider)});
}

QStringList dashboardReport(Ref &ref) {
    const auto user = ref.watch(signedInUserProvider);
    return {"===== WELCOME SCREEN BUILD =====",
            "User Roles: " + (user ? '[' + user->roles.join(", ") + ']' : QString("null")),
            QString("canCreateTour: ") + (ref.watch(canCreateTourProvider) ? "true" : "false"),
            "================================"};
}
