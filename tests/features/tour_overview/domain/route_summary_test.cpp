#include "features/tour_overview/domain/route_summary.h"

#include "features/tours/domain/itinerary.h"

#include <gtest/gtest.h>

namespace {

ItineraryDays days(const QList<std::pair<QString, QString>> &places) {
    ItineraryDays days;
    for (const auto &[venue, place] : places) days << shared(ItineraryItem{.venueName = venue, .locationName = place});
    return days;
}

TEST(RouteSummary, TellsLengthStopsAndEnds) {
    const auto tour = days({{"", "Hull, UK"}, {"Hall", "Leeds, UK"}, {"Barn", ""}, {"", "York, UK"}});
    EXPECT_EQ(summaryOf(tour, 1234.56, {}), (RouteSummary{"1234.6 km", "$401", "2", "Leeds, UK", "Barn"}));
    EXPECT_EQ(summaryOf(days({{"", "Hull, UK"}, {"", "York, UK"}}), 0, {}),
              (RouteSummary{"N/A", "N/A", "0", "Hull, UK", "York, UK"}));
    EXPECT_EQ(summaryOf({}, 0, {}).start, "N/A");
}

TEST(RouteSummary, AGallonCostsWhatAGallonCosts) {
    const FuelSettingsState gallons{
        .pricePerLiter = 3.8 / litersInGallon, .efficiencyLPer100Km = 25, .isMetric = false};
    EXPECT_EQ(summaryOf({}, 1000, gallons).fuel, "$251");
    EXPECT_EQ(fuelPriceNote(gallons), "@ $3.8/gal");
    EXPECT_EQ(fuelPriceNote({.pricePerLiter = 2}), "@ $2.0/L");
}

} // namespace
