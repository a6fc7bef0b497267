#include "features/itinerary/providers/day_notices.h"

#include "core/services/notification_service.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/providers/noticed_tours.h"

namespace {

// before: only a header when the tour has just come to this computer.
void follow(Scope &scope, const Tour &before, const Shared<Tour> &now) {
    if (now->isSummary) return;
    const Shared<Tour> known = shared(before.isSummary ? Tour{.id = now->id, .name = now->name} : before);
    (void)scope.read(notificationServiceProvider)->followTour(known, now);
}

} // namespace

void followNotices(Scope &scope, QObject *context) {
    using Tours = AsyncValue<TourRefs>;
    using Settings = AsyncValue<AppSettings>;
    scope.listen(noticedToursProvider, context, [&scope](const Tours &was, const Tours &is) {
        if (!was.hasValue() || !is.hasValue() || !scope.read(settingsProvider).value().notificationsEnabled) return;
        QHash<QString, Shared<Tour>> before;
        for (const auto &tour : *was.data) before.insert(tour->id, tour);
        for (const auto &tour : *is.data)
            if (const auto known = before.value(tour->id); known && known != tour) follow(scope, *known, tour);
    });
    scope.listen(settingsProvider, context, [&scope](const Settings &was, const Settings &is) {
        if (was.value().notificationsEnabled || !is.value().notificationsEnabled) return;
        for (const auto &tour : scope.read(noticedToursProvider).value()) follow(scope, {.isSummary = true}, tour);
    });
}
