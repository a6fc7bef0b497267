#pragma once
// A press release that is to be written, for the whole tour or for one of its shows.
//     const QString obstacle = obstacleTo(order, tour);          // "Please confirm the tour first."
//     const SavedPressRelease release = releaseFor(showOf(order, tour), tour, text, clock->instant());
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/press_release.h"

struct Artist;

struct ReleaseOrder {
    bool isForShow = false;
    QString show = {}; // its key; one that the tour no longer has is no show
    QString guidance = {};
    bool operator==(const ReleaseOrder &) const = default;
};

QString showKey(const ItineraryItem &show);
ItineraryDays showsIn(const Tour &tour); // of the plan in use
Shared<ItineraryItem> showOf(const ReleaseOrder &order, const Tour &tour);

QString obstacleTo(const ReleaseOrder &order, const Tour &tour); // what the user has to do first, else nothing

// What the roster says of a tour's artist is newer than what the tour says.
Tour withArtistDetails(Tour tour, const QList<Shared<Artist>> &roster);

SavedPressRelease releaseFor(const Shared<ItineraryItem> &show, const Tour &tour, const QString &text, Instant now);

// What the user wrote stays, also when the release was deleted elsewhere meanwhile.
Tour withReleaseText(Tour tour, const SavedPressRelease &release, const QString &text);
