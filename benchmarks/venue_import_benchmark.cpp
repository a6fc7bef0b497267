// 2,000 venues of a spreadsheet come into an open tour that has saved half of them; a year of its days is booked with
// them. Told is the longest time for which the event loop stood still (to reach: 16 ms), from the click to the end of
// all that follows.
#include "generated_tour.h"
#include "standstill.h"

#include "core/async/clock.h"
#include "core/platform/atomic_file.h"
#include "core/theme/apply_theme.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/venues/providers/venue_import.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/venue_import_dialogs.h"
#include "support/fake_platform.h"

#include <QtWidgets>

namespace {

constexpr int days = 365, venues = 2000;

Venue venueNumbered(int number) {
    Venue venue = generatedVenue(number);
    venue.venueId = "manual_" + QString::number(number); // whose free dates nobody looks up
    return venue;
}

Tour yearWithHalfOfThem() {
    Tour tour = generatedTour(0);
    for (int i = 0; i < venues; i += 2) tour.savedVenues << shared(venueNumbered(i));
    TourPlan plan;
    for (int i = 0; i < days; ++i)
        plan.itinerary << shared(ItineraryItem{.day = i + 1, .date = DateTime(QDate(2027, 1, 1).addDays(i))});
    tour.tourPlans = {shared(plan)};
    return tour;
}

QByteArray spreadsheet() {
    QString text = importedColumns.join(',');
    for (int i = 0; i < venues; ++i) {
        const Venue venue = venueNumbered(i);
        const QString date = i < days ? QDate(2027, 1, 1).addDays(i).toString(Qt::ISODate) : QString();
        text += QString("\r\n%1,%2,%3,%4,\"%5\",%6,%7,Ann,Lee")
                    .arg(venue.venueName, venue.location, date, QString::number(200 + i), *venue.streetAddress,
                         "new" + *venue.contactEmail, *venue.contactPhone);
    }
    return text.toUtf8();
}

Task<std::optional<ImportDuplicateChoice>> replaceAll(Shared<Venue>, Shared<Venue>) {
    co_return ImportDuplicateChoice{.replace = true, .applyToAll = true};
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyTheme(AppTheme::dark());
    Scope scope;
    FakePlatform machine(scope);
    machine.connectivity->change({});
    AppUser user;
    user.id = "1";
    scope.provide(authStateProvider, AuthState::loaded(user));
    const auto repository = scope.read(tourRepositoryProvider);
    const Tour tour = yearWithHalfOfThem();
    writeFileAtomically(repository->getToursDirectory(user.id) + "/" + tour.id + "/tour.json",
                        Json(tour.toMap()).toUtf8());
    const QString file = machine.folders.runtime + "/venues.csv";
    writeFileAtomically(file, spreadsheet());

    const std::unique_ptr<QWidget> window(importProgress(scope, tour.id));
    window->show();
    scope.watch(tourProvider(tour.id), window.get(), [](const auto &) {});
    scope.watch(venueSummaryProvider(tour.id), window.get(), [](const auto &) {});
    while (!scope.read(venueSummaryProvider(tour.id)).hasValue()) QCoreApplication::processEvents();
    finished(Clock().delay(std::chrono::milliseconds(500))); // what opening a tour begins is over

    for (int i = 0; i < 5; ++i) { // first the half that is new, then all of them once more
        QElapsedTimer timer;
        timer.start();
        const Standstill standstill;
        finished(scope.read(venueImporterProvider)->importVenuesFromCsv(tour.id, file, false, &replaceAll));
        finished(repository->idle());
        const auto now = scope.read(tourProvider(tour.id)).value();
        std::printf("%lld venues after %3lld ms, stood still %4.1f ms\n", now->savedVenues.size(), timer.elapsed(),
                    standstill.milliseconds());
    }
}
