#include "features/settings/domain/app_settings.h"

#include "features/settings/domain/fuel_settings_state.h"

#include <gtest/gtest.h>

namespace {

AppSettings read(const QByteArray &json) { return AppSettings::fromMap(Json::parse(QByteArrayView(json)).value()); }

TEST(AppSettingsTest, FlagsAreUnderstoodInEveryFormThatWasEverStored) {
    const std::pair<const char *, bool> cases[] = {
        {"true", true}, {"\"TRUE\"", true}, {"\"1\"", true},    {"1", true},
        {"1.0", true},  {"0", false},       {"\"yes\"", false}, {"\"\"", false},
        {"2", false},   {"false", false},   {"null", true},     {"[]", true}, // as if the key were missing
    };
    for (const auto &[stored, expected] : cases)
        EXPECT_EQ(read(QByteArray(R"({"allowPlan":)") + stored + '}').allowPlan, expected) << stored;
    EXPECT_FALSE(read(R"({"notificationsEnabled":"yes"})").notificationsEnabled);
    EXPECT_FALSE(read(R"({"notificationsEnabled":[]})").notificationsEnabled);
}

TEST(AppSettingsTest, TextsAndNumbersAreTakenForNothingElse) {
    EXPECT_EQ(read(R"({"fuelPrice":2})").fuelPrice, 2.0);
    EXPECT_EQ(read(R"({"themeMode":null})"), AppSettings());
    for (const char *json : {R"({"dateFormat":5})", R"({"fuelPrice":"1.3"})", R"({"signaturePath":true})"})
        EXPECT_THROW(read(json), ReadError) << json;
}

TEST(AppSettingsTest, WhatCannotBeReadInAListStaysThere) {
    const AppSettings settings =
        read(R"({"advanceTemplates":[{"id":"a","name":"A","sections":[]},{"id":"b","sections":"new kind"}],)"
             R"("tour_permissions":"{\"tour_1\":{\"is_read_only\":true}}"})");
    EXPECT_EQ(settings.advanceTemplates.size(), 1);
    EXPECT_TRUE(settings.tourPermissions.find("tour_1")->isReadOnly);
    const JsonObject written = settings.toMap();
    EXPECT_EQ(written[u"advanceTemplates"].list()[1][u"sections"], "new kind");
    EXPECT_FALSE(written.contains(u"tour_permissions")) << "they are the web service's alone";
}

TEST(FuelSettingsStateTest, FollowsTheVehicle) {
    const std::pair<const char *, double> cases[] = {
        {"Car (Sedan)", 8}, {"SUV/Truck", 12}, {"Tour Bus/Van", 25}, {"Bicycle", 25}};
    for (const auto &[vehicle, consumption] : cases) {
        AppSettings settings;
        settings.vehicleType = vehicle;
        EXPECT_EQ(FuelSettingsState::of(settings).efficiencyLPer100Km, consumption) << vehicle;
    }
    EXPECT_EQ(FuelSettingsState::of({}), FuelSettingsState());
}

} // namespace
