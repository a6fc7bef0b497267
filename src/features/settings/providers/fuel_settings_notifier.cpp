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

Task<> FuelSettingsNotifier::updateVehicle(QString type) {
    if (type != state().vehicleType) co_await scope.notifier(settingsProvider).setVehicleType(type);
}

Task<> FuelSettingsNotifier::updatePrice(double pricePerLiter) {
    if (pricePerLiter == state().pricePerLiter || !std::isfinite(pricePerLiter)) co_return;
    co_await scope.notifier(settingsProvider).setFuelPrice(pricePerLiter, !state().isMetric);
}

Task<> FuelSettingsNotifier::toggleUnits(bool isMetric) {
    if (isMetric == state().isMetric) co_return;
    FuelSettingsState next = state();
    next.isMetric = isMetric;
    co_await scope.notifier(settingsProvider).setFuelPrice(next.perLiter(usualFuelPrice(isMetric)), !isMetric);
}
