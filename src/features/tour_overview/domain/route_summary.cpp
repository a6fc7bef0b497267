#include "features/tour_overview/domain/route_summary.h"

#include "core/utils/number_format.h"
#include "features/tours/domain/itinerary.h"

#include <ranges>

namespace {

double fuelCost(double kilometres, const FuelSettingsState &fuel) {
    return kilometres / 100 * fuel.efficiencyLPer100Km * fuel.pricePerLiter;
}

// Of the first day that has a venue, else of the first at all.
template<class Days> QString endOf(Days days) {
    if (days.begin() == days.end()) return "N/A";
    const auto withVenue = std::ranges::find_if(days, [](const auto &day) { return !day->venueName.isEmpty(); });
    const ItineraryItem &day = withVenue == days.end() ? **days.begin() : **withVenue;
    return day.locationName.isEmpty() ? day.venueName : day.locationName;
}

} // namespace

RouteSummary summaryOf(const ItineraryDays &days, double kilometres, const FuelSettingsState &fuel) {
    const auto stops = std::ranges::count_if(days, [](const auto &day) { return !day->venueName.isEmpty(); });
    const bool isKnown = kilometres > 0;
    return {.length = isKnown ? fixedDecimals(kilometres, 1) + " km" : "N/A",
            .fuel = isKnown ? "$" + fixedDecimals(fuelCost(kilometres, fuel), 0) : "N/A",
            .stops = QString::number(stops),
            .start = endOf(std::views::all(days)),
            .end = endOf(std::views::reverse(days))};
}

QString fuelPriceNote(const FuelSettingsState &fuel) {
    return "@ $" + shortestDecimal(fuel.shownPrice()) + (fuel.isMetric ? "/L" : "/gal");
}
