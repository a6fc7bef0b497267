#pragma once
// Stores what was found or typed about a tour's venues. It goes on each venue as it is by then: in the tour, and in what
// its research knows.
//
//     const auto found = co_await scope.read(apiProvider<MapApi>)->fetchGeocodes(venues);
//     co_await storeVenueEdits(scope, tourId, venues, editWith(found));
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/domain/venue_findings.h"
#include "features/tours/providers/tour_outcome.h"

enum class Audience { ThisTour, Everybody }; // all users share what is known of venues

Task<TourOutcome> storeVenueEdits(Scope &scope, QString tourId, QList<Shared<Venue>> venues, VenueEdit edit,
                                  Audience audience = Audience::Everybody);

template<class Found> VenueEdit editWith(const QList<Found> &findings) { // by the keys of their venues
    QHash<QString, Found> byKey;
    for (const Found &found : findings) byKey.insert(found.venueKey, found);
    return [byKey](Venue venue) {
        const auto found = byKey.constFind(venue.key());
        return found == byKey.cend() ? venue : withFindings(std::move(venue), *found);
    };
}
