#include "features/tours/providers/tour_outcome.h"

#include "core/log/debug_print.h"
#include "core/services/notification_service.h"
#include "features/settings/providers/settings_notifier.h"

Task<TourOutcome> outcomeOf(Task<Shared<Tour>> change) {
    try {
        const auto tour = co_await change;
        if (!tour) co_return {{}, "This tour is no longer on this computer."};
        co_return {tour, {}};
    } catch (const std::exception &error) {
        const QString reason = QString::fromUtf8(error.what());
        debugPrint("[Tours] Error changing a tour: " + reason);
        co_return {{}, "Your changes could not be saved: " + reason};
    }
}

void notifyOfTour(Scope &scope, const QString &tourId, const QString &title) {
    if (!scope.read(settingsProvider).value().notificationsEnabled) return;
    (void)scope.read(notificationServiceProvider)->showInstantNotification(notificationId(tourId), title);
}
