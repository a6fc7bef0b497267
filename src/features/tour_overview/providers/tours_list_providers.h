#pragma once
// What the list of all tours shows. Its search, order and artists are those of the sidebar.
#include "core/state/scope.h"
#include "features/tour_overview/domain/tour_facts.h"

inline constexpr StateProvider<TourStatusFilter> listedStatusProvider{whileWatched};

FactsOfTours factsOfTours(Ref &ref);
inline constexpr Derived<FactsOfTours> tourFactsProvider{&factsOfTours, whileWatched};
QStringList countriesOfTours(Ref &ref);
inline constexpr Derived<QStringList> tourCountriesProvider{&countriesOfTours, whileWatched};
TourRefs toursInList(Ref &ref);
inline constexpr Derived<TourRefs> listedToursProvider{&toursInList, whileWatched};
