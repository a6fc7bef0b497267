#include "features/venues/providers/saved_venues_notifier.h"

#include "features/venues/venue_fixture.h"
#include "local_service/venue_directory.h"

using namespace local_service;

namespace {

class SavedVenuesTest : public VenueFixture {
protected:
    SavedVenuesNotifier &notifier() { return scope.notifier(savedVenuesProvider(tourId)); }
    static Shared<Venue> listed(bool isClosed) {
        const auto &all = venueDirectory();
        const auto entry = std::ranges::find(all, isClosed, &ListedVenue::closed);
        return shared(Venue{.venueName = entry->name, .location = entry->place->name(), .venueId = entry->id});
    }
};

TEST_F(SavedVenuesTest, AVenueThatHasClosedForGoodIsRefused) {
    const TourOutcome refused = resultOf(notifier().saveVenue(listed(true)));
    EXPECT_FALSE(refused);
    EXPECT_TRUE(refused.problem.endsWith("reported as permanently closed."));
    EXPECT_TRUE(resultOf(notifier().saveVenue(listed(false))));
    EXPECT_EQ(stored()->savedVenues.size(), 1);
    EXPECT_TRUE(scope.read(savedVenuesProvider(tourId)).isEmpty());
}

TEST_F(SavedVenuesTest, TypedTextsAreStoredWithTheTour) {
    const auto venue = shared(Venue{.venueName = "Hall",
                                    .location = "Leeds",
                                    .capacity = "100",
                                    .latitude = "53.8",
                                    .contactEmail = "old@hall.test",
                                    .contactVerificationStatus = "Verified",
                                    .isCapacityConfident = false});
    save({venue});
    EXPECT_TRUE(resultOf(notifier().updateVenueDetails(venue->key(), {.capacity = " 250 "})));
    EXPECT_TRUE(resultOf(notifier().updateVenueContact(venue->key(), {.contactEmail = "New@Hall.test "})));
    EXPECT_EQ(saved("Hall")->capacity, "250");
    EXPECT_TRUE(saved("Hall")->isCapacityConfident);
    EXPECT_EQ(saved("Hall")->latitude, "53.8");
    EXPECT_EQ(saved("Hall")->contactEmail, LowerCaseText("new@hall.test"));
    EXPECT_EQ(saved("Hall")->contactVerificationStatus, "Unverified");

    refuseWrites(true);
    const TourOutcome refused = resultOf(notifier().updateVenueDetails(venue->key(), {.capacity = "300"}));
    EXPECT_NE(refused.problem, "");
    refuseWrites(false);
    EXPECT_FALSE(resultOf(notifier().updateVenueDetails("Nobody-", {.capacity = "300"})));
}

} // namespace
