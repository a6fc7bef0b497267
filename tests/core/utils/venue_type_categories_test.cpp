#include "core/utils/venue_type_categories.h"

#include <gtest/gtest.h>

namespace {

TEST(VenueTypes, AreRecognisedInManyFormsAndLanguages) {
    const std::pair<const char *, const char *> cases[] = {
        {"THEATRE", "Theater"},
        {"art gallery", "Art Gallery"},
        {"ПАБ", "Bar / Pub"},
        {"CAFÉ", "Cafe / Coffee Shop"},
        {"现场音乐表演场地", "Live Music Venue"},
        {"bar;restaurant", "Bar / Pub"},
        {"Bar / Pub ", "Bar / Pub"},
        {"Parking", ""},
        {"", ""},
        {"cafe / coffee shop", ""},
    };
    for (const auto &[found, standard] : cases) EXPECT_EQ(getStandardizedVenueType(found), standard) << found;
}

TEST(VenueTypes, StandardTypesStayAsTheyAre) {
    EXPECT_EQ(standardVenueTypes().size(), 15);
    for (const QString &type : standardVenueTypes()) EXPECT_EQ(getStandardizedVenueType(type), type);
}

} // namespace
