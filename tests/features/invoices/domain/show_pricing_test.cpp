#include "features/invoices/domain/show_pricing.h"

#include "features/itinerary/sample_itinerary.h"

#include <gtest/gtest.h>

namespace {

Tour twoNightsInLeeds() {
    return sampleTour({show(1, "Hall", "Leeds"), show(2, "Club", "York"), day(3, dayOff), show(4, "Hall", "Leeds")});
}

QString priceOn(const Tour &tour, int day) {
    const ItineraryItem &show = *itineraryOf(tour)[day - 1];
    const auto told = [](const std::optional<double> &number) { return number ? QString::number(*number) : "-"; };
    return told(show.agreedPrice) + ' ' + told(show.taxes) + (show.isTaxInclusive ? " in " : " ex ") +
           show.pricingDescription.value_or("-");
}

TEST(ShowPricing, WhatIsEmptiedIsEmpty) {
    const PricedShow hall = pricedShows(twoNightsInLeeds()).first();
    Tour tour = withAmount(twoNightsInLeeds(), hall, 500);
    EXPECT_EQ(priceOn(tour, 1), "500 - ex Performance Fee Mar 1");
    tour = withTaxType(withTaxes(tour, hall, 19), hall, true);
    EXPECT_EQ(priceOn(withAmount(tour, hall, {}), 1), "- 19 in Performance Fee Mar 1");
    EXPECT_EQ(priceOn(withFeeText(withTaxes(tour, hall, {}), hall, "Solo"), 1), "500 - in Solo");
    EXPECT_EQ(priceOn(withPastedPrice(tour, hall, {.taxes = 7}), 1), "500 7 ex Performance Fee Mar 1");
    EXPECT_EQ(priceOn(tour, 4), "- - ex -") << "another night";
}

TEST(ShowPricing, IsForTheShowAtWhichItWasTyped) {
    const PricedShows shows = pricedShows(twoNightsInLeeds());
    ASSERT_EQ(shows.size(), 3);
    const Tour moved = withDaysExchanged(twoNightsInLeeds(), 2, 3);
    EXPECT_EQ(priceOn(withAmount(moved, shows[1], 500), 3), "500 - ex Performance Fee Mar 3");
    const Tour priced = withFeeText(withAmount(twoNightsInLeeds(), shows[1], 500), shows[0], "Mar 1, solo");
    EXPECT_EQ(priceOn(withDaysExchanged(priced, 2, 3), 3), "500 - ex Performance Fee Mar 3")
        << "the text names the night";
    EXPECT_EQ(priceOn(withDaysExchanged(priced, 1, 3), 3), "- - ex Mar 1, solo") << "the user's own words";
    const Tour exchanged = withDaysExchanged(twoNightsInLeeds(), 1, 2);
    EXPECT_EQ(withAmount(exchanged, shows[0], 500).tourPlans, exchanged.tourPlans) << "nobody knows which night";
    EXPECT_EQ(withAmount(withActivity(moved, 3, dayOff), shows[1], 500).tourPlans.last()->itinerary.size(), 4);
}

TEST(ShowPricing, TotalsWithTax) {
    EXPECT_EQ(totalOf({.price = 1000, .taxes = 20}), 1200);
    EXPECT_EQ(totalOf({.price = 1000, .taxes = 20, .isTaxInclusive = true}), 1000);
    EXPECT_EQ(totalOf({.taxes = 20}), 0);
}

TEST(ShowPricing, OnePriceForAllIsTakenBackWhereItStillHolds) {
    Tour tour = withAmount(twoNightsInLeeds(), pricedShows(twoNightsInLeeds())[1], 300);
    const ShowPrices before = pricesOf(tour);
    tour = withPriceOfAllShows(tour, {.price = 100, .taxes = 19});
    const ShowPrices after = pricesOf(tour);
    tour = withAmount(tour, pricedShows(tour)[0], 150);
    tour = withPricesBack(tour, before, after);
    EXPECT_EQ(priceOn(tour, 1), "150 19 ex Performance Fee Mar 1") << "typed since";
    EXPECT_EQ(priceOn(tour, 2), "300 - ex Performance Fee Mar 2");
    EXPECT_EQ(priceOn(tour, 4), "- - ex -");
}

} // namespace
