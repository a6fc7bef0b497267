#pragma once
#include "core/values/records.h"

struct ItineraryItem;
struct Tour;

// The show whose preparation is open.
struct ShowDayData {
    Shared<ItineraryItem> item;
    Shared<Tour> tour;
    int advanceTab = 0; // of the advance sheet, to open first: 0 the schedule, 1 the ticket links
    bool operator==(const ShowDayData &) const = default;
};
