#include "local_service/handlers.h"
#include "local_service/map_tile.h"
#include "local_service/road.h"
#include "local_service/variety.h"
#include "local_service/venue_directory.h"

#include <QRegularExpression>

namespace local_service {

namespace {

std::optional<Point> locate(const QString &query) {
    const QString first = query.section(',', 0, 0).trimmed(), rest = query.section(',', 1);
    if (const auto *venue = venueNamed(first, rest)) return venue->position;
    const auto *town = placeIn(rest);
    static const QRegularExpression houseNumber("\\d");
    if (town && first.contains(houseNumber)) {
        const Variety vary(quint32(qHash(first, 0)));
        return Point{town->centre.latitude + vary.between(-250, 250, 1) / 10'000.0,
                     town->centre.longitude + vary.between(-400, 400, 2) / 10'000.0};
    }
    const auto *place = placeIn(query);
    if (place && place->isCalled(first)) return place->centre;
    return {};
}

QString decimal(double degrees) { return QString::number(degrees, 'f', 7); }

} // namespace

Reply geocode(Call &call) {
    const QString query = call.request.query("q");
    const auto found = locate(query);
    if (!found) return Json(Json::List());
    return Json(Json::List{JsonObject{{"place_id", 1},
                                      {"lat", decimal(found->latitude)},
                                      {"lon", decimal(found->longitude)},
                                      {"display_name", query}}});
}

Reply routeThroughWaypoints(Call &call) {
    QList<Point> stops;
    for (const auto &stop : call.request.json()[u"waypoints"].list())
        stops << Point{stop[u"lat"].toReal(), stop[u"lng"].toReal()};
    if (stops.size() < 2) return refusal(404, "no_route", "A route needs two waypoints.");
    const Road road = roadThrough(stops);
    Json::List points;
    for (const auto &point : road.points) points << Json(Json::List{point.latitude, point.longitude});
    return JsonObject{{"points", points}, {"distance", road.kilometres}};
}

Reply publicRoute(Call &call) {
    QList<Point> stops;
    for (const auto &stop : call.part(0).split(';'))
        stops << Point{stop.section(',', 1, 1).toDouble(), stop.section(',', 0, 0).toDouble()};
    if (stops.size() < 2) return {JsonObject{{"code", "InvalidQuery"}, {"message", "Query string malformed"}}, 400};
    const Road road = roadThrough(stops);
    Json::List positions;
    for (const auto &point : road.points) positions << Json(Json::List{point.longitude, point.latitude});
    const Json route = JsonObject{{"geometry", JsonObject{{"type", "LineString"}, {"coordinates", positions}}},
                                  {"distance", road.kilometres * 1000},
                                  {"duration", road.kilometres * 42}};
    return JsonObject{{"code", "Ok"}, {"routes", Json::List{route}}};
}

Reply showTile(Call &call) {
    const int zoom = call.part(0).toInt(), column = call.part(1).toInt(), row = call.part(2).section('.', 0, 0).toInt();
    const int most = 1 << std::clamp(zoom, 0, 19);
    if (zoom < 0 || zoom > 19 || column < 0 || column >= most || row < 0 || row >= most)
        return {"Not found", "text/plain", 404};
    return {mapTile(zoom, column, row), "image/png"};
}

} // namespace local_service
