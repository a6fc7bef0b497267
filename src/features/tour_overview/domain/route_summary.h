#pragma once
// What stands beside the map of a tour.
#include "features/settings/domain/fuel_settings_state.h"
#include "features/tours/domain/itinerary_days.h"

struct RouteSummary {
    QString length, fuel, stops, start, end;
    bool operator==(const RouteSummary &) const = default;
};
RouteSummary summaryOf(const ItineraryDays &days, double kilometres, const FuelSettingsState &fuel);

QString fuelPriceNote(const FuelSettingsState &fuel); // "@ $1.3/L"
