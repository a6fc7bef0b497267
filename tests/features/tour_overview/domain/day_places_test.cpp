#include "features/tour_overview/domain/day_places.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Shared<Venue> venue(const QString &name, const QString &place, double latitude) {
    return shared(Venue{.venueName = name,
                        .location = place,
                        .latitude = latitude == 0 ? "N/A" : QString::number(latitude),
                        .longitude = "-1.5"});
}

TEST(DayPlaces, AVenueLendsItsPointToDaysInItsTown) {
    const DayPlaces places(
        Tour{.savedVenues = {venue("Blue Room", "Leeds, England, United Kingdom", 1),
                             venue("Harbour Hall", "Leeds, England, United Kingdom", 2),
                             venue("Blue Room", "New York, USA", 3), venue("Nowhere", "Oslo, Norway", 0)}});
    const auto latitude = [&places](const QString &name, const QString &place) {
        return places.of({.venueName = name, .locationName = place}).value_or(GeoPoint{}).latitude;
    };
    const std::tuple<const char *, const char *, double> cases[] = {
        {"harbour hall ", "Leeds, United Kingdom", 2}, // names and places are written in many ways
        {"The Harbour Hall", "leeds", 2},
        {"", "Leeds, England, United Kingdom", 1}, // any venue of the town
        {"Unknown", "Leeds, England", 1},
        {"Blue Room", "New York, USA", 3},
        {"Blue Room", "York, United Kingdom", 0}, // a namesake elsewhere
        {"Blue Room", "Leeds, Alabama, USA", 0},
        {"Blue Room", "", 0},
        {"Nowhere", "Oslo, Norway", 0},
    };
    for (const auto &[name, place, expected] : cases)
        EXPECT_EQ(latitude(name, place), expected) << name << " in " << place;
}

TEST(DayPlaces, TheWayHasNoPlaceTwiceInARow) {
    const GeoPoint oslo{59.9, 10.75}, bergen{60.39, 5.32};
    EXPECT_EQ(waypointsOf({oslo, {}, oslo, bergen, bergen, oslo}), (QList<GeoPoint>{oslo, bergen, oslo}));
    EXPECT_NEAR(roughDistance({oslo, bergen}), 1.3 * 306, 5);
    EXPECT_EQ(roughDistance({oslo}), 0);
}

} // namespace
