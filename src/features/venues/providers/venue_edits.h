#pragma once
// Stores what was found or typed about a tour's venues. It goes on each venue as it is by then: in the tour, and in what
// its research knows.
//
//     const auto found = co_await scope.read(apiProvider<MapApi>)->fetchGeocodes(venues);
//     co_await storeVenueEdits(scope, tourId, venues, editWith(found, venues));
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/domain/venue_findings.h"
#include "features/tours/providers/tour_outcome.h"

enum class Audience { ThisTour, Everybody }; // all users share what is known of venues

Task<TourOutcome> storeVenueEdits(Scope &scope, QString tourId, QList<Shared<Venue>> venues, VenueEdit edit,
                                  Audience audience = Audience::Everybody);

// asked: the venues as they were when the lookup began. What was typed into one since stays.
template<class Found> VenueEdit editWith(const QList<Found> &findings, const QList<Shared<Venue>> &asked) {
    QHash<QString, Found> byKey;
    for (const Found &found : findings) byKey.insert(found.venueKey, found);
    QHash<QString, std::pair<Found, Shared<Venue>>> news;
    for (const auto &venue : asked)
        if (const auto found = byKey.constFind(venue->key()); found != byKey.cend())
            news.insert(found.key(), {*found, venue});
    return [news](Venue venue) {
        const auto found = news.constFind(venue.key());
        return found == news.cend() ? venue : withFindings(std::move(venue), found->first, *found->second);
    };
}
