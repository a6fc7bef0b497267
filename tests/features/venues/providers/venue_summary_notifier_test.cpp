#include "features/tours/domain/venue.h"
#include "features/venues/providers/venue_summary_notifier.h"

#include "features/tours/data/venue_files.h"
#include "support/open_tour.h"

namespace {

TEST_F(TourFixture, TheVenueSummaryFollowsTheTourAndItsTables) {
    const auto names = [this] {
        QStringList names;
        for (const auto &venue : scope.read(venueSummaryProvider(tourId)).value()) names << venue->venueName;
        names.sort();
        return names.join(',');
    };
    watch(venueSummaryProvider(tourId));
    EXPECT_TRUE(runUntil([&] { return !scope.read(venueSummaryProvider(tourId)).isLoading(); }));
    const Venue found{.venueName = "Paradiso", .location = "Amsterdam, Netherlands"};
    resultOf(repository()->venueFiles().appendVenuesToCsv({ownerId, tourId}, "Found.csv", {shared(found)}));
    resultOf(scope.notifier(venueSummaryProvider(tourId)).loadVenueSummary());
    EXPECT_TRUE(names().contains("Paradiso")) << names();
    change([](Tour &tour) { tour.savedVenues << shared(Venue{.venueName = "Brudenell", .location = "Leeds, UK"}); });
    EXPECT_TRUE(runUntil([&] { return names().contains("Brudenell"); })) << names();
}

} // namespace
