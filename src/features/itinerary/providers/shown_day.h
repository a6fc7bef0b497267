#pragma once
#include "core/state/scope.h"
#include "features/tours/domain/itinerary_days.h"

// As the tour has it now; none when there is no such day any more.
Shared<ItineraryItem> shownDay(Scope &scope, const QString &tourId, qint64 number);
