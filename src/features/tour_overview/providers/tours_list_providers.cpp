#include "features/tour_overview/providers/tours_list_providers.h"

#include "core/providers/today_notifier.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/workspace/providers/sidebar_providers.h"

FactsOfTours factsOfTours(Ref &ref) {
    FactsOfTours facts;
    for (const auto &tour : ref.watch(tourListProvider).value()) facts.insert(tour->id, factsOf(*tour));
    return facts;
}

QStringList countriesOfTours(Ref &ref) { return countriesIn(ref.watch(tourFactsProvider)); }

TourRefs toursInList(Ref &ref) {
    const TourListChoices choices{.status = ref.watch(listedStatusProvider),
                                  .search = ref.watch(tourSearchQueryProvider),
                                  .artists = ref.watch(selectedArtistFilterProvider),
                                  .countries = ref.watch(selectedCountryFilterProvider)};
    return listedTours(ref.watch(toursInOrderProvider), choices, ref.watch(artistChoicesProvider),
                       ref.watch(tourFactsProvider), ref.watch(todayProvider));
}
