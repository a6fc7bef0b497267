#pragma once
// What whoever plans a route asks of the AI endpoint; see RouteSegments.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/utils/date_format.h"
#include "features/itinerary/domain/route_planning.h"
#include "features/tours/domain/itinerary.h"

#include <stop_token>

Task<std::optional<TourPlan>> askForRoute(Scope &scope, QString prompt, std::stop_token stop); // none when it fails

// For the user: the days of the segments that failed. Empty when none did.
QString daysWithoutShows(const RouteSegments &segments, const DateFormat &format);
