#pragma once
// The contract, the invoice and the press release of a show, each the newest one, and how their status is told.
#include "features/shared/domain/issued_status.h"
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/itinerary_days.h"

enum class PaperStatus { Open, Issued, Done }; // done: signed or paid

struct ShowPaper {
    DocumentKind kind = DocumentKind::contract;
    QString id;     // an invoice's number
    QString stored; // its status as it is stored
    PaperStatus status = PaperStatus::Open;
    QString name, statusText; // "Invoice", "Paid"
    bool operator==(const ShowPaper &) const = default;
};
using ShowPapers = QList<ShowPaper>;

// They are found by the key of the venue or by its name.
ShowPapers papersOf(const ItineraryItem &show, const Shared<Venue> &venue, const Tour &tour);

Tour withPaperStatus(Tour tour, const ShowPaper &paper, IssuedStatusAction action); // as chosen in the status dialog
