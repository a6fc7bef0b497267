#pragma once
// Writes what a tour holds into files for other programs. The user chooses where; what goes wrong is thrown.
#include "core/async/task.h"
#include "core/platform/file_dialogs.h"
#include "core/values/records.h"
#include "core/values/route.h"

#include <QSet>

#include <stop_token>

struct Venue;

class VenueExporter : public QObject {
public:
    explicit VenueExporter(Scope &scope) : scope(scope) {}

    // A table of these venues in their order. Of those whose capacity is unknown it tells which were looked up in vain.
    Task<> exportVenuesToCsv(QString tourId, QList<Shared<Venue>> venues, QSet<QString> failedCapacityFetchKeys = {});
    Task<> exportTourToKml(QString tourId); // the route of the itinerary in use, for map programs

private:
    Task<QList<GeoPoint>> roadThrough(QList<GeoPoint> stops);
    Task<> stopLater(std::stop_source run);
    Task<> save(SaveDialog dialog, std::function<QString()> content); // which is made on a worker
    Scope &scope;
};

std::shared_ptr<VenueExporter> makeVenueExporter(Ref &ref);
inline constexpr Service<VenueExporter> venueExporterProvider{&makeVenueExporter};
