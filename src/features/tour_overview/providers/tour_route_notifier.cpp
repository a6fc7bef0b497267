#include "features/tour_overview/providers/tour_route_notifier.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/providers/connectivity_notifier.h"
#include "core/services/map_api.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue_names.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/workspace_providers.h"

TourRouteNotifier::TourRouteNotifier(Ref &ref, const QString &tourId) : Notifier(ref, {}), tourId(tourId) {
    ref.watch(signedInUserIdProvider);
    endsWhenReplaced();
}

TourRouteNotifier::~TourRouteNotifier() { roadSearch.request_stop(); }

void TourRouteNotifier::started() {
    scope.listen(tourProvider(tourId), this, [this](auto &&, auto &&) { follow(); });
    scope.listen(isOfflineProvider, this, [this](bool, bool isOffline) {
        if (isOffline) return;
        missed.clear(); // some may have been missed for the line alone
        if (state().road.isEmpty()) change([](TourRoute &route) { route.distance = 0; });
        (void)work();
    });
    follow();
}

void TourRouteNotifier::follow() {
    const Shared<Tour> now = scope.read(tourProvider(tourId)).value();
    if (!now || now == tour) return;
    tour = now;
    showPlaces();
    (void)work();
}

void TourRouteNotifier::showPlaces() {
    const DayPlaces known(*tour);
    const auto found = scope.read(foundPlacesProvider);
    QList<std::optional<GeoPoint>> places;
    for (const auto &day : itineraryOf(*tour)) {
        auto place = known.of(*day);
        const auto foundHere = found.constFind(nameAndPlace(day->venueName, day->locationName));
        if (!place && foundHere != found.cend()) place = *foundHere;
        places << place;
    }
    if (places == state().places) return;
    const bool hasMoved = waypointsOf(places) != waypointsOf(state().places);
    if (hasMoved) roadSearch.request_stop();
    change([&](TourRoute &route) {
        route.places = places;
        if (!hasMoved) return;
        route.road.clear();
        route.distance = 0;
    });
}

std::optional<TourRouteNotifier::Wanted> TourRouteNotifier::nextWanted() const {
    if (scope.read(isOfflineProvider)) return {}; // they are looked for when the line is back
    const ItineraryDays days = itineraryOf(*tour);
    for (qsizetype i = 0; i < days.size(); ++i) {
        const ItineraryItem &day = *days[i];
        if (state().places.value(i) || (day.venueName.isEmpty() && day.locationName.isEmpty())) continue;
        const QString key = nameAndPlace(day.venueName, day.locationName);
        if (!missed.contains(key)) return Wanted{key, day.venueName, day.locationName};
    }
    return {};
}

Task<> TourRouteNotifier::work() {
    if (!tour || std::exchange(isLooking, true)) co_return; // who looks already sees what is new
    change([](TourRoute &route) { route.isLoading = true; });
    for (;;) {
        while (const auto wanted = nextWanted()) co_await lookFor(*wanted);
        const auto waypoints = waypointsOf(state().places);
        co_await findRoad();
        if (!nextWanted() && waypoints == waypointsOf(state().places)) break; // the tour has not changed meanwhile
    }
    isLooking = false;
    change([](TourRoute &route) { route.isLoading = false; });
}

Task<> TourRouteNotifier::lookFor(Wanted place) {
    missed << place.key; // unless it is found
    try {
        const auto point = co_await scope.read(apiProvider<MapApi>)->locate(place.venueName, place.location);
        if (!point) co_return;
        auto found = scope.read(foundPlacesProvider);
        found.insert(place.key, *point);
        scope.write(foundPlacesProvider, found);
        showPlaces();
    } catch (const std::exception &failure) {
        debugPrint("Geocode " + place.venueName + ", " + place.location +
                   " error: " + QString::fromUtf8(failure.what()));
    }
}

Task<> TourRouteNotifier::findRoad() {
    const auto waypoints = waypointsOf(state().places);
    if (waypoints.size() < 2 || state().distance > 0) co_return;
    const QString key = routeKey(waypoints);
    Route route = scope.read(routeCacheProvider).value(key);
    if (route.points.isEmpty() && !scope.read(isOfflineProvider)) {
        roadSearch = std::stop_source();
        try {
            route = co_await scope.read(apiProvider<MapApi>)->fetchRoute(waypoints, roadSearch.get_token());
        } catch (const std::exception &failure) {
            debugPrint("Failed to fetch road route: " + QString::fromUtf8(failure.what()));
        }
        if (!route.points.isEmpty()) {
            auto known = scope.read(routeCacheProvider);
            known.insert(key, route);
            scope.write(routeCacheProvider, known);
        }
    }
    if (waypoints != waypointsOf(state().places)) co_return;
    change([&](TourRoute &now) {
        now.road = route.points;
        now.distance = route.distance > 0 ? route.distance : roughDistance(waypoints);
    });
}
