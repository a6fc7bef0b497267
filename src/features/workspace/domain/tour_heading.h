#pragma once
// What stands above an open tour.
#include "core/utils/formatters.h"
#include "features/tours/domain/tour.h"

bool isCompleted(const Tour &tour, QDate today); // one that ends today is not

struct TourHeading {
    QString name;
    QString artist;      // with the months of the tour
    QString shortArtist; // the same where there is little room; empty for a tour without artist
    QStringList people;
    bool isCompleted = false;
    bool operator==(const TourHeading &) const = default;
};
TourHeading headingOf(const Tour &tour, QDate today, const DateFormat &monthAndYear);

// Whether the open tour can be edited, and what its edit button says about it.
struct EditAccess {
    bool isAllowed = false;
    QString toolTip;
    bool operator==(const EditAccess &) const = default;
};
EditAccess editAccess(bool isOffline, bool isReadOnly);
