#include "features/workspace/providers/tour_heading_provider.h"

#include "core/providers/connectivity_notifier.h"
#include "core/providers/today_notifier.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

TourHeading headingOfOpenTour(Ref &ref) {
    const Shared<Tour> tour = ref.watch(selectedTourProvider);
    if (!tour) return {};
    return headingOf(*tour, ref.watch(todayProvider), ref.watch(monthYearFormatProvider));
}

EditAccess accessOfUser(Ref &ref, const QString &tourId) {
    const bool isReadOnlyMode = ref.watch(settingsProvider).value().isReadOnlyMode;
    return editAccess(ref.watch(isOfflineProvider), isReadOnlyMode || ref.watch(tourRightsProvider(tourId)).isReadOnly);
}
