#include "core/values/distance.h"

#include <gtest/gtest.h>

namespace {

TEST(Distance, IsThatOfTheEarthsSurface) {
    struct Case {
        GeoPoint from, to;
        double metres;
    };
    const Case cases[]{
        {{50.0663222222, -5.71475}, {58.6440222222, -3.0700944444}, 969954.166}, // the ends of Great Britain
        {{-37.9510334167, 144.4248678889}, {-37.6528211389, 143.9264955278}, 54972.271},
        {{0, 0}, {0, 1}, 111319.491},
        {{0, 0}, {1, 0}, 110574.389},
        {{51.5, -0.1}, {51.5, -0.1}, 0},
    };
    for (const Case &each : cases) EXPECT_NEAR(distanceInMetres(each.from, each.to).value_or(-1), each.metres, 0.1);
    EXPECT_FALSE(distanceInMetres({0, 0}, {0.5, 179.7}));
}

} // namespace
