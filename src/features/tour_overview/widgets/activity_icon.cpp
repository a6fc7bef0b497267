#include "features/tour_overview/widgets/activity_icon.h"

#include "features/tours/domain/itinerary.h"

AppIcon iconOfActivity(const QString &activity) {
    if (activity == showDay) return AppIcon::show;
    if (activity == travelDay) return AppIcon::bus;
    if (activity == dayOff) return AppIcon::dayOff;
    return activity == promoDay ? AppIcon::press : AppIcon::event;
}
