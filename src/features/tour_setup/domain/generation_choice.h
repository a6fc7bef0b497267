#pragma once
// What the generation of a tour decides: where it looks for venues, which of them it takes, and what it asks of its
// route.
#include "features/itinerary/domain/route_prompt.h"
#include "features/tour_setup/domain/venue_choice.h"
#include "features/tours/domain/venue_changes.h"

struct VenueSearch {
    QString place;         // a city, a region or a country
    QStringList countries; // in which it lies; anywhere without one
    bool operator==(const VenueSearch &) const = default;
};
QList<VenueSearch> venueSearches(const WizardTourData &data, const QStringList &cities); // by region without cities
QStringList withCities(QStringList picked, const QStringList &found); // none twice, also in other words
QStringList citiesAtEnds(const WizardTourData &data); // where the tour must begin and end, each once
QStringList tourMarkets(const WizardTourData &data);  // as the AI endpoint is told of them

// An artist who is to fill small rooms is compared with what others played at the beginning.
bool beginsWithOldestShows(const WizardTourData &data);

VenueRefs uniqueVenues(const VenueRefs &venues);                 // the first of each key
VenueRefs bestVenuesPerPlace(const VenueRefs &venues, int most); // place after place, as they first occur
VenueRefs editedVenues(VenueRefs venues, const VenueEdit &edit);
VenueRefs withoutTaken(VenueRefs venues, const QSet<QString> &taken); // by key; they stay where their town has no other

// As many as there are, up to the count: by their score, those of a good tier before all others.
VenueRefs venuesToBook(const VenueRefs &venues, qsizetype count);
int venuesNeeded(const Tour &tour);
// They are saved as the tour knows them by then.
Tour withVenuesBooked(Tour tour, const VenueRefs &venues);

VenueRefs venuesForRoute(const Tour &tour); // those that can be written to, best first
RouteOptions generatedRoute(const WizardTourData &data, const Tour &tour);
