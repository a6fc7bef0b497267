#pragma once
// The contract, the invoice and the press release of a show, each the newest one.
#include "features/papers/domain/paper_status.h"
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/tour_rights.h"

struct ShowPaper {
    PaperKey key;
    QString title; // its name or number
    PaperStatus status = PaperStatus::Open;
    QString name, statusText; // "Invoice", "Paid"
    bool operator==(const ShowPaper &) const = default;
};
using ShowPapers = QList<ShowPaper>;

// They are found by the key of the venue or by its name.
ShowPapers papersOf(const ItineraryItem &show, const Shared<Venue> &venue, const Tour &tour);
ShowPapers papersUnder(const ShownTabs &tabs, ShowPapers papers); // the others are none of the user's business
