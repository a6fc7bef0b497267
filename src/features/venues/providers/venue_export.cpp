#include "features/venues/providers/venue_export.h"

#include "core/async/clock.h"
#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/installation.h"
#include "core/providers/api_service_provider.h"
#include "core/services/map_api.h"
#include "core/utils/file_name.h"
#include "features/tours/domain/kml_export.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/venues/domain/exported_venues.h"

std::shared_ptr<VenueExporter> makeVenueExporter(Ref &ref) { return std::make_shared<VenueExporter>(ref.scope); }

Task<> VenueExporter::exportVenuesToCsv(QString tourId, QList<Shared<Venue>> venues,
                                        QSet<QString> failedCapacityFetchKeys) {
    if (venues.isEmpty()) co_return;
    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    const QString name = tour ? fileNamePart(tour->name) : "venues";
    co_await save(
        {.title = "Save Venues as CSV...", .name = "velquarin_export_" + name + ".csv", .extension = "csv"},
        [=] { return venuesAsCsv(venues, tour ? tour->savedVenues : Records<Venue>(), failedCapacityFetchKeys); });
}

Task<> VenueExporter::exportTourToKml(QString tourId) {
    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    const auto plan = tour ? currentPlan(tour->tourPlans) : nullptr;
    if (!plan) co_return;
    QList<GeoPoint> stops;
    for (const TourStop &stop : stopsOf(*tour, *plan)) stops << stop.place;
    const auto route = co_await roadThrough(stops);
    const QString name = "tour_route_" + fileNamePart(tour->name).replace(' ', '_') + ".kml";
    const QUrl icons = scope.read(installationProvider).mapIcons;
    co_await save({.title = "Save Tour Route (KML)", .name = name, .extension = "kml"},
                  [=] { return generateKmlContent(*tour, *plan, route, icons); });
}

// None when it isn't found in time: the line then runs straight from stop to stop.
Task<QList<GeoPoint>> VenueExporter::roadThrough(QList<GeoPoint> stops) {
    if (stops.size() < 2) co_return {};
    const std::stop_source search;
    (void)stopLater(search);
    try {
        const Route route = co_await scope.read(apiProvider<MapApi>)->fetchRoute(stops, search.get_token());
        co_return route.points;
    } catch (const std::exception &) {
        co_return {};
    }
}

Task<> VenueExporter::stopLater(std::stop_source run) {
    co_await scope.read(clockProvider)->delay(std::chrono::seconds(10));
    run.request_stop();
}

Task<> VenueExporter::save(SaveDialog dialog, std::function<QString()> content) {
    const auto path = co_await scope.read(fileDialogsProvider)->save(dialog);
    if (!path) co_return;
    try {
        co_await onWorker([path = *path, content] { writeFileAtomically(path, content().toUtf8()); });
    } catch (const std::exception &error) {
        debugPrint("Export error: " + QString::fromUtf8(error.what()));
        throw;
    }
}
