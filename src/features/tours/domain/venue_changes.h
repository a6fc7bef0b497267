#pragma once
// What a user or research changes of the venues of a tour. Each is found by Venue::key() in the tour that is given, the
// latest stored one. A saved venue is no candidate any more.
#include "features/tours/domain/tour.h"

Tour withSavedVenues(Tour tour,
                     const QList<Shared<Venue>> &venues); // each in place of the one with its key, else at the end
// The saved venue that this one is. A list may have brought its hall, with the town written in another way.
Shared<Venue> savedHall(const Tour &tour, const Venue &venue);
Tour withVenueSavedOnce(Tour tour, const Shared<Venue> &venue); // one that is there stays, with what is known by now
Tour withoutSavedVenue(Tour tour, const QString &key);

Tour withDiscoveredVenues(Tour tour, const QList<Shared<Venue>> &venues);

using VenueEdit = std::function<Venue(Venue venue)>; // which leaves a venue as it is that it has no news of
// The saved and discovered ones with these keys. A tour may have thousands of others.
Tour withVenuesEdited(Tour tour, const QSet<QString> &keys, const VenueEdit &edit);

// A hall may be saved several times, with its town written in another way. It is contacted as a whole.
QSet<QString> keysOfHalls(const Tour &tour, const QSet<QString> &venueKeys);
Tour withContacted(Tour tour, const QSet<QString> &venueKeys, bool contacted);

QSet<QString> keysOf(const QList<Shared<Venue>> &venues);
void putAll(QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &given); // each in place of the one with its key
