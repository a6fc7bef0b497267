#pragma once
// The show that is being prepared. Its sheets lie in the schedule of its venue, which is one for all confirmed nights there.
#include "features/tours/domain/itinerary_days.h"

struct ShowSchedule;

struct PreparedShow {
    Shared<ItineraryItem> day; // as it was opened when the plan has no show there any more
    bool isPlanned = true;
    Shared<Venue> venue;           // none when it isn't among the saved ones
    Shared<ShowSchedule> schedule; // none until the show is confirmed
    QList<DateTime> otherNights;   // that share it
};
PreparedShow preparedShow(const Tour &tour, const ItineraryItem &opened); // which may have moved since

Shared<ShowSchedule> showAt(const Tour &tour, const QString &venueKey); // none unless it is confirmed

using ShowEdit = std::function<void(ShowSchedule &show)>;
// Every change of a show's sheets. One that is no longer confirmed has none, and stays as it is.
Tour withShow(Tour tour, const QString &venueKey, const ShowEdit &edit);
