#pragma once
// The itinerary of a tour as it is handed out: who plays, the route, and a block for each day.
#include "core/typesetting/typeset_document.h"
#include "core/utils/date_format.h"

struct Tour;
struct TourPlan;

TypesetDocument tourPlanPages(const Tour &tour, const TourPlan &plan, const QImage &map, const DateFormat &dateFormat);
