#pragma once
// Research that fills a tour's list of venues: with the rooms that artists have played, and with those of a city. Both
// are told by researchWorkProvider, one run at a time; what they found stays when they are stopped.
#include "features/tours/providers/tour_outcome.h"
#include "features/work/providers/long_work.h"

inline constexpr NotifierFamily<LongWork> researchWorkProvider; // by tour id

struct ArtistResearch {
    int maxArtists = 20; // similar ones included
    bool oldestFirst = false;
    bool includeSimilarArtists = false;
    std::optional<int> maxVenues = {}; // that pass the filters
};
Task<> runVenueCollection(Scope &scope, QString tourId, ArtistResearch options); // for the enabled artists

struct CityResearch {
    std::optional<int> venueLimitPerCity = {};
};
Task<> runCityVenueCollection(Scope &scope, QString tourId, CityResearch options); // in cities not searched yet

// Removes an artist from the research, with the table of his shows; and all of them, with every table.
Task<TourOutcome> deleteArtistData(Scope &scope, QString tourId, QString slug);
Task<TourOutcome> clearAllArtistData(Scope &scope, QString tourId);
