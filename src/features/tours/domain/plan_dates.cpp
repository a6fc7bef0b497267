#include "features/tours/domain/plan_dates.h"

#include "core/values/stable_sort.h"
#include "features/tours/domain/itinerary.h"

#include <QSet>

namespace {

// A range without an end says nothing about the days behind its first.
bool hasDates(const Tour &tour) {
    return tour.selectionMode == DateSelectionMode::Range ? tour.startDate && tour.endDate
                                                          : !tour.selectedDates.isEmpty();
}

} // namespace

Tour withPlanFittedToDates(Tour tour) {
    if (tour.tourPlans.isEmpty() || !hasDates(tour)) return tour;
    TourPlan plan = *tour.tourPlans.last();
    const QList<QDate> dates = tourDates(tour);
    QSet<QDate> missing(dates.begin(), dates.end());
    const QSet<QDate> wanted = missing;

    const bool coversEveryDay = tour.selectionMode == DateSelectionMode::Range; // else others lie between the shows
    const auto isOutside = [&](const Shared<ItineraryItem> &day) {
        return (coversEveryDay || day->activity == showDay) && !wanted.contains(day->date.date());
    };
    const bool removed = plan.itinerary.removeIf(isOutside) > 0;
    for (const auto &day : plan.itinerary) missing.remove(day->date.date());
    if (!removed && missing.isEmpty()) return tour;

    for (const QDate date : missing)
        plan.itinerary << shared(ItineraryItem{.date = DateTime(date), .activity = dayOff});
    stableSort(plan.itinerary, [](const auto &a, const auto &b) { return a->date.isBefore(b->date); });
    for (qsizetype i = 0; i < plan.itinerary.size(); ++i) {
        ItineraryItem day = *plan.itinerary[i];
        day.day = i + 1;
        plan.itinerary[i] = shared(std::move(day));
    }
    tour.tourPlans.last() = shared(std::move(plan));
    return tour;
}
