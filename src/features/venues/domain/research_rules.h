#pragma once
// Which venues a research run takes, and which it counts.
#include "features/tours/domain/tour.h"
#include "features/venues/domain/research_choices.h"
#include "features/venues/domain/venue_facts.h"
#include "features/venues/domain/venue_filters.h"

class ResearchFilter {
public:
    ResearchFilter(const VenueFilters &filters, const ResearchChoices &choices);
    bool isOfCountry(const Venue &venue) const { return countries.holds(venue.location); }
    bool isOfType(const Venue &venue) const;
    bool counts(const Venue &venue) const; // an unknown capacity or type passes: gig pages don't tell them

private:
    CountryTest countries;
    QStringList sizes, types;
    bool takesUnknownTypes = false;
};

// As many as the limit allows, from each type of venue in turn.
QList<Shared<Venue>> takenInTurns(const QList<Shared<Venue>> &venues, int limit);
