#pragma once
#include "features/settings/domain/app_settings.h"

// What a tour's fuel is reckoned with.
struct FuelSettingsState {
    double pricePerLiter = 1.3; // per gallon when it is not metric
    QString vehicleType = "Tour Bus/Van";
    double efficiencyLPer100Km = 25;
    bool isMetric = true; // litres and kilometres, else gallons and miles

    static FuelSettingsState of(const AppSettings &settings);
    bool operator==(const FuelSettingsState &) const = default;
};

double fuelConsumption(const QString &vehicleType); // litres for 100 km
double usualFuelPrice(bool isMetric);
std::optional<double> fuelPriceIn(const QString &typed); // none when it isn't one
