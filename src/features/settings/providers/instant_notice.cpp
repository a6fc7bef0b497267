#include "features/settings/providers/instant_notice.h"

#include "core/services/notification_service.h"
#include "features/settings/providers/settings_notifier.h"

void notifyNow(Scope &scope, const QString &text) {
    if (!scope.read(settingsProvider).value().notificationsEnabled) return;
    const int id = int(scope.read(clockProvider)->instant().milliseconds() % 100'000);
    (void)scope.read(notificationServiceProvider)->showInstantNotification(id, text);
}
