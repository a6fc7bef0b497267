#include "features/tour_overview/providers/tours_list_providers.h"

#include "core/providers/today_notifier.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/workspace/providers/sidebar_providers.h"

void TourFactsNotifier::started() {
    scope.listen(tourListProvider, this, [this](auto &&, const auto &tours) { follow(tours.value()); });
    follow(scope.read(tourListProvider).value());
}

void TourFactsNotifier::follow(const TourRefs &tours) {
    const QSet<Shared<Tour>> before(known.begin(), known.end());
    FactsOfTours facts;
    for (const auto &tour : tours)
        facts.insert(tour->id, before.contains(tour) ? state().value(tour->id) : factsOf(*tour));
    known = tours;
    setState(facts);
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
