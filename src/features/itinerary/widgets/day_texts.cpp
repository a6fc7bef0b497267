#include "features/itinerary/widgets/day_texts.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/domain/plan_changes.h"

namespace {

TourText textOfDay(const SeenDay &seen, std::optional<QString> ItineraryItem::*text,
                   Tour (*change)(Tour, qint64, const QString &)) {
    return {.read = [seen, text](const Tour &tour) -> QString {
                const auto day = seen.in(tour);
                return day ? ((*day).*text).value_or(QString()) : QString();
            },
            .write =
                [seen, change](Tour tour, const QString &typed) {
                    return withSeenDay(std::move(tour), seen, [change, &typed](Tour tour, qint64 day) {
                        return change(std::move(tour), day, typed);
                    });
                }};
}

} // namespace

TourText noteOfDay(const Tour &tour, qint64 day) {
    return textOfDay(SeenDay::of(tour, day), &ItineraryItem::notes, &withDayNote);
}
TourText publicDescriptionOfDay(const Tour &tour, qint64 day) {
    return textOfDay(SeenDay::of(tour, day), &ItineraryItem::publicDescription, &withPublicDescription);
}
