#pragma once
// The way of a tour from day to day. Places that no venue tells are looked for one after the other, and shown as they
// are found; then comes the road. A changed itinerary asks only for what is new.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/tour_overview/domain/day_places.h"

#include <QSet>

#include <stop_token>

struct TourRoute {
    QList<std::optional<GeoPoint>> places; // one for each day
    QList<GeoPoint> road;                  // empty while none is known
    double distance = 0;                   // in kilometres; 0: not known
    bool isLoading = true;
    bool operator==(const TourRoute &) const = default;
};

class TourRouteNotifier : public Notifier<TourRoute> {
public:
    TourRouteNotifier(Ref &ref, const QString &tourId);
    ~TourRouteNotifier() override;
    void started() override;

private:
    struct Wanted {
        QString key, venueName, location;
    };
    void follow();
    void showPlaces();
    std::optional<Wanted> nextWanted() const;
    Task<> work();
    Task<> lookFor(Wanted place);
    Task<> findRoad();

    const QString tourId;
    Shared<Tour> tour;
    QSet<QString> missed; // looked for in vain
    std::stop_source roadSearch{std::nostopstate};
    bool isLooking = false;
};

inline constexpr NotifierFamily<TourRouteNotifier> tourRouteProvider{whileWatched}; // by tour id

// Places that the geocoder found, by venue and town. They are kept as long as the program runs.
inline constexpr StateProvider<QHash<QString, GeoPoint>> foundPlacesProvider;
