#pragma once
// What the table of venues says of one, column by column.
#include "features/tours/domain/tour.h"
#include "features/venues/domain/venue_filters.h"

#include <QSet>

struct VenueMarks { // keys of venues
    QSet<QString> saved, beingSaved, beingPlaced, beingMeasured;
    QSet<QString> withoutCapacity; // looked up in vain
    bool operator==(const VenueMarks &) const = default;
};

struct VenueCell {
    enum Kind {
        Text,
        Estimate, // a text that may be wrong
        Tick,
        Button,
        Busy,
        Failure,
        Mark,
    };
    Kind kind = Text;
    QString text; // what is read, or heard where there is nothing to read
    QString toolTip = {};
    bool isTicked = false;
    bool operator==(const VenueCell &) const = default;
};
VenueCell cellOf(const Venue &venue, VenueColumn column, const VenueMarks &marks);

QStringList festivalLines(const Venue &venue); // below its name
bool isFestivalDuring(const Tour &tour, const Venue &venue);
