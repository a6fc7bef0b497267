#pragma once
#include "features/settings/domain/app_settings.h"

// What a tour's fuel is reckoned with.
struct FuelSettingsState {
    double pricePerLiter = 1.3;
    QString vehicleType = "Tour Bus/Van";
    double efficiencyLPer100Km = 25;
    bool isMetric = true; // prices are shown and typed for a litre, else for a gallon

    static FuelSettingsState of(const AppSettings &settings);
    double shownPrice() const; // to a tenth of a cent
    double perLiter(double typedPrice) const;
    bool operator==(const FuelSettingsState &) const = default;
};

inline constexpr double litersInGallon = 3.785411784;
double fuelConsumption(const QString &vehicleType); // litres for 100 km
double usualFuelPrice(bool isMetric);               // of a litre, else of a gallon
std::optional<double> fuelPriceIn(const QString &typed); // none when it isn't one
