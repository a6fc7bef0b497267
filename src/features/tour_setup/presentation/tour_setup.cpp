#include "features/tour_setup/presentation/tour_setup.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/alert_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tour_setup/presentation/tour_setup_wizard.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/navigation_providers.h"
#include "features/tours/providers/tour_rights_provider.h"

Task<Shared<Tour>> startTour(QWidget *context, Scope &scope) {
    if (!scope.read(canCreateTourProvider)) {
        co_await showAlert(context, {"Permission Denied", "You do not have permission to create new tours for this "
                                                          "account. Please contact the account owner."});
        co_return {};
    }
    if (scope.read(backgroundTourProvider).isGenerating) {
        showSnackBar({.text = "Please wait, a tour is already generating in the background.",
                      .background = &AppTheme::error,
                      .context = context});
        co_return {};
    }
    const Shared<Tour> tour = co_await setUpTour(context, scope);
    if (!tour) co_return {};
    const auto settings = scope.read(settingsProvider).data;
    if (settings && !settings->notificationsEnabled) scope.write(requestNotificationPermissionProvider, true);
    co_return tour;
}

Task<Shared<Tour>> setUpTour(QWidget *context, Scope &scope) {
    const AppDialogOptions options{.showCloseButton = false,
                                   .contentPadding = QMargins(),
                                   .fullScreen = true,
                                   .barrierDismissible = false,
                                   .contentScrolls = false};
    const auto tour = co_await CustomAppDialog::show<Shared<Tour>>(context, options, [&scope](auto close) {
        auto *wizard = new TourSetupWizard(scope, close);
        close.holdsInput([wizard] { return wizard->holdsInput(); });
        return wizard;
    });
    if (!tour || !*tour) co_return {};
    openTour(scope, (*tour)->id);
    co_return *tour;
}
