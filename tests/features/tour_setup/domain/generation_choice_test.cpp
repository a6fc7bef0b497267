#include "features/tour_setup/domain/generation_choice.h"

#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Shared<Venue> roomIn(const QString &place, double score, const QString &tier = "Elite") {
    Venue venue;
    venue.venueName = QString("%1 %2").arg(place).arg(score);
    venue.location = place;
    venue.relativeScore = score;
    venue.venueTier = tier;
    return shared(venue);
}

QString namesIn(const VenueRefs &venues) {
    QStringList names;
    for (const auto &venue : venues) names << venue->venueName;
    return names.join(", ");
}

} // namespace

TEST(GenerationChoice, SearchesCitiesElseRegionsAndCountries) {
    WizardTourData data{.locations = {{"United States", "Texas"}, {"Germany"}, {"United States", "Ohio"}}};
    EXPECT_EQ(venueSearches(data, {"Austin, Texas, USA"}),
              QList<VenueSearch>({{"Austin, Texas, USA", {"United States", "Germany"}}}));
    EXPECT_EQ(venueSearches(data, {"Oslo, Norway"}),
              QList<VenueSearch>({{"Oslo, Norway", {"United States", "Germany"}}}))
        << "the language model has left the chosen countries";
    data.cities = {"Oslo, Oslo, Norway"};
    EXPECT_EQ(venueSearches(data, data.cities), QList<VenueSearch>({{"Oslo, Oslo, Norway", {}}}))
        << "Norway was taken back, the city wasn't";
    EXPECT_EQ(venueSearches(data, {"Portland"}), QList<VenueSearch>({{"Portland", {"United States", "Germany"}}}));
    EXPECT_EQ(
        venueSearches(data, {}),
        QList<VenueSearch>({{"Texas", {"United States"}}, {"Germany", {"Germany"}}, {"Ohio", {"United States"}}}));
    EXPECT_EQ(tourMarkets(data), QStringList({"USA - Texas", "Germany", "USA - Ohio"}));

    data.startCity = data.endCity = "Leeds";
    EXPECT_EQ(citiesAtEnds(data), QStringList()) << "the switches decide";
    data.defineStartCity = data.defineEndCity = true;
    EXPECT_EQ(citiesAtEnds(data), QStringList("Leeds"));
}

TEST(GenerationChoice, KeepsAPickedCityOnceHoweverTheResearchNamesIt) {
    const QStringList picked{"Berlin, Berlin, Germany", "Portland, Oregon, USA", "York", "Toronto, Ontario, Canada"};
    EXPECT_EQ(withCities(picked, {"Berlin", "berlin, Deutschland", "Portland, OR", "New York", "Toronto, ON",
                                  "Portland, Maine", "", "Leeds", "Leeds, England"}),
              picked + QStringList({"New York", "Portland, Maine", "Leeds"}));
}

TEST(GenerationChoice, TakesTheBestOfEachPlaceAndOfAll) {
    const VenueRefs venues{roomIn("Leeds", 1), roomIn("York", 9, "Unknown"),
                           roomIn("Leeds", 3), roomIn("Leeds", 2),
                           roomIn("York", 5),  roomIn("Leeds", 3)};
    EXPECT_EQ(namesIn(uniqueVenues(venues)), "Leeds 1, York 9, Leeds 3, Leeds 2, York 5");
    EXPECT_EQ(namesIn(bestVenuesPerPlace(uniqueVenues(venues), 2)), "Leeds 3, Leeds 2, York 9, York 5");
    EXPECT_EQ(namesIn(venuesToBook(uniqueVenues(venues), 4)), "York 5, Leeds 3, Leeds 2, Leeds 1");
    EXPECT_EQ(namesIn(venuesToBook(uniqueVenues(venues), 9)), "York 5, Leeds 3, Leeds 2, Leeds 1, York 9");
}

TEST(GenerationChoice, WhoIsTakenStaysOnlyWhereHisTownHasNobodyElse) {
    const VenueRefs venues{roomIn("Leeds", 1), roomIn("Leeds, UK", 2), roomIn("York", 3), roomIn("York", 4),
                           roomIn("New York", 5)};
    const auto left = [&venues](std::initializer_list<int> taken) {
        QSet<QString> keys;
        for (const int place : taken) keys << venues[place]->key();
        return namesIn(withoutTaken(venues, keys));
    };
    EXPECT_EQ(left({}), namesIn(venues));
    EXPECT_EQ(left({0}), "Leeds, UK 2, York 3, York 4, New York 5");
    EXPECT_EQ(left({1, 2, 3}), "Leeds 1, York 3, York 4, New York 5");
}

TEST(GenerationChoice, NeedsAVenueForEachDayAndAtLeastFifteen) {
    Tour tour{.startDate = DateTime(QDate(2026, 3, 1)), .endDate = DateTime(QDate(2026, 3, 10))};
    EXPECT_EQ(venuesNeeded(tour), 15);
    tour.endDate = DateTime(QDate(2026, 4, 9));
    EXPECT_EQ(venuesNeeded(tour), 40);
}

TEST(GenerationChoice, SavesVenuesAsTheTourKnowsThemByThen) {
    Venue changed = *roomIn("Leeds", 1), own = *roomIn("Leeds", 2);
    changed.capacity = "450";
    own.location = "Leeds, UK"; // as a list wrote it
    own.contactPhone = "typed by the user";
    Tour tour;
    tour.discoveredVenues = {shared(changed), roomIn("York", 5)};
    tour.savedVenues = {shared(own)};
    tour = withVenuesBooked(tour, {roomIn("Leeds", 1), roomIn("Leeds", 2)});
    EXPECT_EQ(namesIn(tour.savedVenues), "Leeds 2, Leeds 1");
    EXPECT_EQ(tour.savedVenues[0]->contactPhone, "typed by the user");
    EXPECT_EQ(tour.savedVenues[1]->capacity, "450");
    EXPECT_EQ(namesIn(tour.discoveredVenues), "York 5");
}

TEST(GenerationChoice, ChosenDatesLeaveNoRoomForPacing) {
    const WizardTourData data{.consecutiveNights = 4, .restDays = 3, .venueInstructions = "Small rooms"};
    Tour tour;
    const RouteOptions range = generatedRoute(data, tour);
    EXPECT_EQ(range.consecutiveNights, 4);
    EXPECT_EQ(range.restDays, 3);
    EXPECT_TRUE(range.venueInstructions.startsWith("Small rooms\n\nIMPORTANT: "));
    tour.selectedDates = {DateTime(QDate(2026, 3, 1))};
    const RouteOptions dates = generatedRoute({}, tour);
    EXPECT_EQ(dates.consecutiveNights, 99);
    EXPECT_EQ(dates.restDays, 0);
    EXPECT_TRUE(dates.venueInstructions.startsWith("IMPORTANT: "));
}
