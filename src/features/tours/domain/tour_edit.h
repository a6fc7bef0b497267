#pragma once
#include "core/utils/date_format.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/tour.h"

// The tour with these members of its local encoding in place of its own. The days of its plan follow its dates
// when these change.
Tour withEdit(const Tour &tour, const JsonObject &changes);

// Of the plan in use, the shows and the days with a note that would go with that edit.
QList<Shared<ItineraryItem>> daysLeftOut(const Tour &tour, const JsonObject &changes);
QString nameOf(const QList<Shared<ItineraryItem>> &daysLeftOut);                                 // "Show", "Days"
QString warningAbout(const QList<Shared<ItineraryItem>> &daysLeftOut, const DateFormat &format); // one at least
