#include "features/settings/providers/fuel_settings_notifier.h"

#include "features/settings/providers/settings_notifier.h"

#include <cmath>

void FuelSettingsNotifier::started() {
    const auto follow = [this](const AsyncValue<AppSettings> &settings) {
        setState(FuelSettingsState::of(settings.value()));
    };
    scope.listen(settingsProvider, this, [follow](const auto &, const auto &settings) { follow(settings); });
    follow(scope.read(settingsProvider));
}

void FuelSettingsNotifier::updateVehicle(const QString &type) {
    if (type != state().vehicleType) (void)scope.notifier(settingsProvider).setVehicleType(type);
}

void FuelSettingsNotifier::updatePrice(double price) {
    if (price == state().pricePerLiter || !std::isfinite(price)) return;
    (void)scope.notifier(settingsProvider).setFuelPrice(price, !state().isMetric);
}

void FuelSettingsNotifier::toggleUnits(bool isMetric) {
    if (isMetric == state().isMetric) return;
    (void)scope.notifier(settingsProvider).setFuelPrice(usualFuelPrice(isMetric), !isMetric);
}
