#include "features/settings/domain/fuel_settings_state.h"

#include <gtest/gtest.h>

TEST(FuelSettingsStateTest, APriceIsReadAsItIsWrittenAnywhere) {
    for (const char *typed : {"1.85", " 1,85 ", "١٫٨٥", "۱٫۸۵"}) EXPECT_EQ(fuelPriceIn(typed), 1.85) << typed;
    for (const char *typed : {"", "-1", "cheap", "1.8.5", "nan"}) EXPECT_FALSE(fuelPriceIn(typed)) << typed;
}
