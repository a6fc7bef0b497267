#pragma once
// Which venues the itinerary has a day at, whatever is done there. Names and places count whatever their case; a day may
// name its place more or less fully than the venue does.
//     const ItineraryVenues itinerary(itineraryOf(tour));
//     if (!itinerary.holds(*venue)) ...
#include "features/tours/domain/itinerary_days.h"

#include <QMultiHash>

class ItineraryVenues {
public:
    explicit ItineraryVenues(const ItineraryDays &days);
    bool holds(const Venue &venue) const;

private:
    QMultiHash<QString, QString> places; // by name
};
