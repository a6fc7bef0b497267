#include "features/settings/domain/fuel_settings_state.h"

#include "core/utils/typed_number.h"

#include <cmath>

double fuelConsumption(const QString &vehicleType) {
    if (vehicleType == "Car (Sedan)") return 8;
    return vehicleType == "SUV/Truck" ? 12 : 25;
}

double usualFuelPrice(bool isMetric) { return isMetric ? 1.3 : 3.8; }

FuelSettingsState FuelSettingsState::of(const AppSettings &settings) {
    return {.pricePerLiter = settings.fuelPrice,
            .vehicleType = settings.vehicleType,
            .efficiencyLPer100Km = fuelConsumption(settings.vehicleType),
            .isMetric = !settings.showsFuelPerGallon};
}

double FuelSettingsState::shownPrice() const {
    return std::round((isMetric ? pricePerLiter : pricePerLiter * litersInGallon) * 1000) / 1000;
}

// What is shown stands for the price as it is, with all its decimals.
double FuelSettingsState::perLiter(double typedPrice) const {
    if (typedPrice == shownPrice()) return pricePerLiter;
    return isMetric ? typedPrice : typedPrice / litersInGallon;
}

std::optional<double> fuelPriceIn(const QString &typed) { return numberIn(typed, NumberKind::Rate); }
