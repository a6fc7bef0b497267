#include "features/itinerary/widgets/share_show.h"

#include "core/platform/installation.h"
#include "features/itinerary/widgets/day_texts.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/domain/tour_landing_page.h"
#include "features/tours/presentation/share_page.h"

QWidget *makeShareShow(Scope &scope, const QString &tourId, const ItineraryItem &day) {
    const QUrl address = showPage(scope.read(installationProvider).publicSite, tourId, day.date.date());
    const Tour tour = *scope.read(tourProvider(tourId)).value();
    return makeSharePage(scope, {tourId, "show", address, publicDescriptionOfDay(tour, day.day)});
}

void showLandingPageOptions(Scope &scope, QWidget *context, const QString &tourId, const ItineraryItem &day) {
    (void)CustomAppDialog::show<bool>(context, {.badge = AppIcon::share, .title = "Share Show", .maxWidth = 480},
                                      [&](auto) { return makeShareShow(scope, tourId, day); });
}
