#include "features/venues/domain/replacements.h"

#include "features/itinerary/sample_itinerary.h"
#include "features/tours/domain/venue.h"

#include <gtest/gtest.h>

namespace {

Shared<Venue> venue(const QString &name, const QString &location, const QString &capacity = {},
                    const QString &latitude = {}, const QString &longitude = {}) {
    return shared(Venue{
        .venueName = name, .location = location, .capacity = capacity, .latitude = latitude, .longitude = longitude});
}

QString namesOf(const QList<Shared<Venue>> &venues) {
    QStringList names;
    for (const auto &each : venues) names << each->venueName;
    return names.join(' ');
}

TEST(Replacements, LieInTheCityAndAreNotBookedYet) {
    const ItineraryDays days{show(1, "Hall", "York, UK"), show(2, "Fallen", "Leeds, UK"),
                             show(3, "Booked", "Leeds, UK")};
    const QList<Shared<Venue>> known{venue("Unsized", "Leeds, UK", "Not Found"), venue("Range", "Leeds, UK", "500-800"),
                                     venue("Barn", "leéds , UK", "250"),         venue("Booked", "Leeds, UK", "400"),
                                     venue("Fallen", "Leeds, UK", "400"),        venue("Away", "Leedstown, UK", "250"),
                                     venue("Arena", "Leeds, UK", "9,000"),       venue("Other", "Leeds, Qatar", "250")};
    EXPECT_EQ(namesOf(replacementsFor(*days[1], days, known, {})), "Barn Arena Other Unsized Range");
    const VenueFilters filters{.mainListSelectedCountries = {"United Kingdom"},
                               .mainListSelectedSizeRanges = {"Mini (101-300)"}};
    EXPECT_EQ(namesOf(replacementsFor(*days[1], days, known, filters)), "Barn Unsized Range");
    EXPECT_EQ(namesOf(replacementsFor(*day(4, dayOff), days, known, {})), "");
}

TEST(Replacements, StandInTheOrderOfTheirDistance) {
    const QList<Shared<Venue>> known{
        venue("Hall", "York, UK", "100", "53.96", "-1.08"), venue("Far", "Leeds, UK", "200", "53.80", "-1.75"),
        venue("Nowhere", "Leeds, UK", "200", "N/A", "N/A"), venue("Unsized", "Leeds, UK", "", "53.80", "-1.50"),
        venue("Near", "Leeds, UK", "200", "53.80", "-1.50")};
    const ItineraryDays days{show(1, "Hall", "York, UK"), show(2, "Fallen", "Leeds, UK")};
    const auto origin = originOf(*days[1], days, known);
    ASSERT_TRUE(origin);
    EXPECT_EQ(namesOf(nearestFirst(known.mid(1), *origin, {})), "Near Far Nowhere Unsized");
    EXPECT_FALSE(originOf(*days[0], days, known));
}

TEST(Replacements, KeepTheirPlacesWhileTheyAreShown) {
    const QList<Shared<Venue>> shown{venue("Barn", "Leeds"), venue("Arena", "Leeds"), venue("Loft", "Leeds")};
    const auto now = withoutMoving(shown, {venue("Near", "Leeds"), venue("Loft", "Leeds", "300"), shown[0]});
    EXPECT_EQ(namesOf(now), "Barn Arena Loft Near");
    EXPECT_EQ(now[2]->capacity, "300");
}

} // namespace
