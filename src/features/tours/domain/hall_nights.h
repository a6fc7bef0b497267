#pragma once
// The nights of a hall, which may be saved several times: a list brings it once for each night that no itinerary has.
// The first of these venues stands for the hall. Its schedule holds the sheets of all nights; each other one remembers
// a night.
#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/itinerary_days.h"

#include <QSet>

using Nights = QSet<QDate>;
using NightsByHall = QHash<QString, Nights>; // by the key of the venue that stands for it

NightsByHall confirmedNights(const ItineraryDays &days, const DayVenues &venues);

// Whether one of the hall's venues is booked for this day.
bool isBookedNight(const ItineraryItem &day, const Records<Venue> &venues);

// The confirmed shows of the itinerary, and those that only a venue knows of.
ItineraryDays bookedShows(const Tour &tour);

// After some nights have been confirmed, moved or given up: their halls' schedules and free dates.
Tour withNights(Tour tour, const NightsByHall &before, const NightsByHall &now);
Venue withNights(Venue venue, Nights before, const Nights &now);

// After another itinerary has come into use, or a venue has gone: each hall that it has confirmed shows at has a schedule
// for them. What was prepared for a show that is gone waits with its venue.
Tour withSchedules(Tour tour);

Nights datesOf(const QList<DateTime> &moments);
QList<DateTime> ascending(const Nights &dates);
