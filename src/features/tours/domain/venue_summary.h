#pragma once
// The venues that a tour's research came across, each once, as the planner shows them.
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue_rows.h"

// From the rows of all its tables, the most often mentioned first. What a table has no column for is taken from the
// known venues, score and tier from the tour's own ones.
QList<Shared<Venue>> venueSummary(const QList<JsonObject> &rows, const VenuesByKey &known, const Tour &tour);

// With what users typed about the venues that were found, maybe on another machine: only the tour knows that everywhere.
QList<Shared<Venue>> withFactsOf(const Tour &tour, QList<Shared<Venue>> summary);

// With the venues that the tour itself holds: what it saved holds over the summary, and that over what it discovered.
// Removed candidates are left out.
QList<Shared<Venue>> knownVenues(QList<Shared<Venue>> summary, const Tour &tour);

// What the web service is sent as the discovered venues: the tour's own, filled up and extended from the summary,
// without those that are saved or were removed.
Records<Venue> discoveredVenuesWith(const QList<Shared<Venue>> &summary, const Tour &tour);

Tour withVenuesFound(Tour tour, const QList<Shared<Venue>> &found); // what the user knows better stays
