#pragma once
// How many shows and days a tour has, and which days a breakdown of either marks.
#include "features/tours/domain/itinerary_days.h"

struct TourStatistics {
    int shows = 0, days = 0;
    bool operator==(const TourStatistics &) const = default;
};
std::optional<TourStatistics> tourStatistics(const ItineraryDays &days); // none for fewer than two days

enum class Breakdown { Shows, AllDays };
ItineraryDays daysIn(const ItineraryDays &days, Breakdown breakdown); // all: those with a venue or a place

using DaysByDate = QMap<QDate, ItineraryDays>; // several on one date in the order of the itinerary
DaysByDate daysByDate(const ItineraryDays &days);

QList<QDate> monthsOf(const DaysByDate &days); // the first of each, from the earliest to the latest day
QString markLabel(const ItineraryItem &day);   // in the cell of its date
