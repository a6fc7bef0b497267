#pragma once
#include "core/utils/date_format.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/tour.h"

// The tour with these members of its local encoding in place of its own. The days of its plan follow its dates
// when these change.
Tour withEdit(const Tour &tour, const JsonObject &changes);

// The shows of the plan in use on whose days the tour is over, or not yet begun, after that edit.
QList<Shared<ItineraryItem>> showsLeftOut(const Tour &tour, const JsonObject &changes);
QString warningAbout(const QList<Shared<ItineraryItem>> &showsLeftOut, const DateFormat &format); // one at least
