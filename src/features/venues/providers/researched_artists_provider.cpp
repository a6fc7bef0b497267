#include "features/venues/providers/researched_artists_provider.h"

#include "features/tours/providers/tour_notifier.h"
#include "features/venues/providers/venue_summary_notifier.h"

ResearchedArtists researchedArtistsOf(Ref &ref, const QString &tourId) {
    const auto tour = ref.watch(tourProvider(tourId)).value();
    const auto venues = ref.watch(venueSummaryProvider(tourId)).value();
    return tour ? researchedArtists(*tour, venues) : ResearchedArtists();
}
