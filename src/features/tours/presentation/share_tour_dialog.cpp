#include "features/tours/presentation/share_tour_dialog.h"

#include "core/platform/installation.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/domain/tour_landing_page.h"
#include "features/tours/presentation/share_page.h"
#include "features/tours/presentation/tour_text.h"

Task<> showShareTourDialog(QWidget *context, Scope &scope, QString tourId) {
    co_await CustomAppDialog::show<bool>(
        context, {.badge = AppIcon::share, .title = "Share Tour", .maxWidth = 480}, [&](auto) {
            const QUrl address = landingPage(scope.read(installationProvider).publicSite, tourId);
            return makeSharePage(scope, {tourId, "tour", address, noteText(publicDescriptionTitle)});
        });
}
