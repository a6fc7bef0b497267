#include "features/itinerary/providers/shown_day.h"

#include "features/tours/providers/tour_notifier.h"

Shared<ItineraryItem> shownDay(Scope &scope, const QString &tourId, qint64 number) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    return tour ? dayNumbered(itineraryOf(*tour), number) : nullptr;
}
