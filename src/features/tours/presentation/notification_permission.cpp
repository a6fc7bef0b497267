#include "features/tours/presentation/notification_permission.h"

#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/question_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/noticed_tours.h"

Task<> triggerNotificationPermissionFlow(QWidget *context, NotificationSwitch notifications) {
    const QPointer<QWidget> screen = context;
    const auto answer = co_await askQuestion<bool>(
        context,
        {
            .title = "Enable Notifications",
            .titleLook = {.role = TextRole::headlineSmall, .weight = 700},
            .text = "Velquarin needs permission to send you reminders for your tour tasks and itinerary.",
            .textLook = {.size = 16},
            .gapAboveButtons = 40,
            .buttons = {{"Cancel", false, plainAnswer({18, 12})}, {"Continue", true, positiveAnswer({18, 12}), true}},
            .buttonSpacing = {16, 12},
            .dialog = {.maxWidth = 750, .contentPadding = QMargins(40, 40, 40, 40)},
        });
    if (!answer.value_or(false)) co_return notifications.disable();
    const bool enabled = co_await notifications.requestAndEnable();
    if (!screen) co_return;
    if (enabled)
        showSnackBar({.text = "Notifications enabled!", .background = successColor, .context = screen});
    else
        showSnackBar({.text = "Notifications were denied. Please enable them in your system settings.",
                      .background = &AppTheme::error,
                      .context = screen});
}

Task<> triggerNotificationPermissionFlow(QWidget *context, Scope &scope) {
    const NotificationSwitch setting{
        .requestAndEnable =
            [&scope] {
                return scope.notifier(settingsProvider)
                    .requestAndEnableNotifications(scope.read(noticedToursProvider).value());
            },
        .disable = [&scope] { (void)scope.notifier(settingsProvider).setNotificationsEnabled(false); },
    };
    return triggerNotificationPermissionFlow(context, setting);
}
