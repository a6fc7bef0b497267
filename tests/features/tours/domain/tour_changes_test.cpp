// Changes of the lists that a tour holds, see the headers of their functions.
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"

#include <gtest/gtest.h>

namespace {

Shared<Venue> venue(const QString &name, const QString &phone = {}) {
    return shared(Venue{.venueName = name, .location = "Leeds", .contactPhone = phone});
}

template<class T> QString namesIn(const T &venues) {
    QString names;
    for (const auto &each : venues) names += each->venueName + each->contactPhone.value_or("") + " ";
    return names;
}

TEST(TourChanges, AVenueIsEitherSavedOrACandidate) {
    Tour tour = withDiscoveredVenues({}, {venue("A"), venue("B"), venue("A", "1")});
    EXPECT_EQ(namesIn(tour.discoveredVenues), "A1 B ");
    tour = withSavedVenues(tour, {venue("B"), venue("C"), venue("B", "2")});
    EXPECT_EQ(namesIn(tour.savedVenues), "B2 C ");
    EXPECT_EQ(namesIn(tour.discoveredVenues), "A1 ");
    tour = withDiscoveredVenues(tour, {venue("C", "3"), venue("D")});
    EXPECT_EQ(namesIn(tour.savedVenues) + namesIn(tour.discoveredVenues), "B2 C A1 D ");
}

TEST(TourChanges, ASavedVenueIsFoundByItsKey) {
    const Tour tour{.savedVenues = {venue("A"), venue("B")}};
    EXPECT_EQ(namesIn(withoutSavedVenue(tour, "A-Leeds").savedVenues), "B ");
}

TEST(TourChanges, ASavedHallIsKnownHoweverItsTownIsWritten) {
    const auto hall = [](const char *name, const char *place, const char *id) {
        return shared(Venue{.venueName = name, .location = place, .venueId = id});
    };
    const Tour tour{.savedVenues = {hall("Hall", "Leeds", "1"), hall("Hall", "York, UK", "2"), hall("Inn", "", "3"),
                                    hall("Dome", "Portland, OR", "4")}};
    const std::pair<Shared<Venue>, const char *> cases[] = {
        {hall("hall ", "Leeds, England, UK", "9"), "1"},   {hall("Hall", "Leeds", "2"), "2"},
        {hall("Dome", "Portland, Oregon, USA", "9"), "4"}, {hall("Dome", "Portland, ME", "9"), "none"},
        {hall("Hall", "Hull, UK", "9"), "none"},           {hall("Inn", "", "9"), "none"}, // it may be anywhere
    };
    for (const auto &[venue, id] : cases) {
        const auto saved = savedHall(tour, *venue);
        EXPECT_EQ(saved ? saved->venueId : "none", id) << venue->venueName << ", " << venue->location;
    }
}

} // namespace
