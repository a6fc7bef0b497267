#include "features/itinerary/providers/day_notices.h"

#include "core/services/notification_service.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/providers/tour_list_notifier.h"

void followItineraries(Scope &scope, QObject *context) {
    using Tours = AsyncValue<TourRefs>;
    scope.listen(tourListProvider, context, [&scope](const Tours &was, const Tours &is) {
        if (!was.hasValue() || !is.hasValue() || !scope.read(settingsProvider).value().notificationsEnabled) return;
        QHash<QString, Shared<Tour>> before;
        for (const auto &tour : *was.data) before.insert(tour->id, tour);
        for (const auto &tour : *is.data) {
            const auto known = before.value(tour->id);
            if (known && known != tour && !known->isSummary && !tour->isSummary)
                (void)scope.read(notificationServiceProvider)->followItinerary(known, tour);
        }
    });
}
