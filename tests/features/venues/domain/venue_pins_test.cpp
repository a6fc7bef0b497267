#include "features/venues/domain/venue_pins.h"

#include <gtest/gtest.h>

namespace {

constexpr QColor red(0xEF, 0x53, 0x50), grey(0x9E, 0x9E, 0x9E);

Shared<Venue> venue(const QString &name, qint64 mentions, const char *latitude = "53.8") {
    return shared(Venue{.venueName = name, .mentionCount = mentions, .latitude = latitude, .longitude = "-1.55"});
}

TEST(VenuePins, TheMoreMentionsTheStrongerIsTheColour) {
    const auto pins =
        pinsOf({venue("a", 1), venue("b", 5), venue("c", 9), venue("d", 0), venue("e", 0), venue("f", 99, "N/A")},
               {venue("e", 0)->key()}, red);
    EXPECT_NEAR(pins[0].color.lightnessF(), 0.9, 0.01);
    EXPECT_NEAR(pins[0].color.hslSaturationF(), 0.5, 0.03);
    EXPECT_NEAR(pins[1].color.lightnessF(), (0.9 + red.lightnessF()) / 2, 0.01);
    EXPECT_NEAR(pins[1].color.hslSaturationF(), (0.5 + red.hslSaturationF()) / 2, 0.02);
    EXPECT_EQ(pins[2].color, red);
    EXPECT_EQ(pins[3].color, grey);
    EXPECT_EQ(pins[4].color, red) << "it is in the tour";
    EXPECT_EQ(pins[5].at, std::nullopt);
}

TEST(VenuePins, WithoutDifferencesAllHaveTheFullColour) {
    EXPECT_EQ(pinsOf({venue("a", 1), venue("b", 1)}, {}, red)[0].color, red);
    EXPECT_EQ(pinsOf({venue("a", 2'000'000), venue("b", 1)}, {}, red)[0].color, red);
}

} // namespace
