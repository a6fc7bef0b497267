#include "features/itinerary/widgets/day_texts.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/reminder.h"

namespace {

TourText textOfDay(qint64 number, std::optional<QString> ItineraryItem::*text,
                   Tour (*change)(Tour, qint64, const QString &)) {
    return {
        .read = [number, text](const Tour &tour) -> QString {
            const auto day = dayNumbered(itineraryOf(tour), number);
            return day ? ((*day).*text).value_or(QString()) : QString();
        },
        .write = [number, change](Tour tour, const QString &typed) { return change(std::move(tour), number, typed); }};
}

} // namespace

TourText noteOfDay(qint64 day) { return textOfDay(day, &ItineraryItem::notes, &withDayNote); }
TourText publicDescriptionOfDay(qint64 day) {
    return textOfDay(day, &ItineraryItem::publicDescription, &withPublicDescription);
}
