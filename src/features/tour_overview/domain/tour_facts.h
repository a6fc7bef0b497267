#pragma once
// What the list of all tours tells and asks of a tour's itinerary. It is worked out once for each tour that is stored.
#include "features/tours/domain/tour_search.h"

struct TourFacts {
    int shows = 0, venues = 0;
    QStringList countries; // each once
    bool operator==(const TourFacts &) const = default;
};
TourFacts factsOf(const Tour &tour);
QStringList countsIn(const TourFacts &facts); // "12 shows", "1 country"; nothing of which there is none

using FactsOfTours = QHash<QString, TourFacts>; // by tour id
QStringList countriesIn(const FactsOfTours &facts);

// What users narrow the list by. A choice that is offered no longer narrows nothing.
struct TourListChoices {
    TourStatusFilter status = TourStatusFilter::All;
    QString search;
    QStringList artists, countries;
};
TourRefs listedTours(const TourRefs &tours, const TourListChoices &choices, const QList<ArtistChoice> &artists,
                     const FactsOfTours &facts, QDate today);
