#pragma once
// The figures of the fuel estimate, as they stand in the settings; every change is one of the settings.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/fuel_settings_state.h"

class FuelSettingsNotifier : public Notifier<FuelSettingsState> {
public:
    explicit FuelSettingsNotifier(Ref &ref) : Notifier(ref, {}) {}
    void started() override;

    Task<> updateVehicle(QString type);
    Task<> updatePrice(double pricePerLiter);
    Task<> toggleUnits(bool isMetric); // begins with the usual price of the unit
};

inline constexpr NotifierProvider<FuelSettingsNotifier> fuelSettingsProvider;
