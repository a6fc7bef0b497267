#pragma once
// What the list of all tours shows. Its search, order and artists are those of the sidebar.
#include "core/state/scope.h"
#include "features/tour_overview/domain/tour_facts.h"

inline constexpr StateProvider<TourStatusFilter> listedStatusProvider{whileWatched};

class TourFactsNotifier : public Notifier<FactsOfTours> {
public:
    explicit TourFactsNotifier(Ref &ref) : Notifier(ref, {}) {}
    void started() override;

private:
    void follow(const TourRefs &tours);
    TourRefs known; // whose facts are there
};
inline constexpr NotifierProvider<TourFactsNotifier> tourFactsProvider{whileWatched};

QStringList countriesOfTours(Ref &ref);
inline constexpr Derived<QStringList> tourCountriesProvider{&countriesOfTours, whileWatched};
TourRefs toursInList(Ref &ref);
inline constexpr Derived<TourRefs> listedToursProvider{&toursInList, whileWatched};
