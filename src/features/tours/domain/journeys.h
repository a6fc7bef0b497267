#pragma once
// The days between the shows have a place too: a journey leads to the next show, a day off is spent there already or where
// the day before ended. When the shows change, they follow.
//
//     const auto ties = tiesOf(days);
//     ... // other shows
//     days = withTies(days, ties);
#include "features/tours/domain/itinerary_days.h"

struct DayTie {
    enum class To { Nothing, NextShow, DayBefore } to = To::Nothing;
    QString place; // where that was
};

QList<DayTie> tiesOf(const ItineraryDays &days);                       // of each day, by its place in the list
ItineraryDays withTies(ItineraryDays days, const QList<DayTie> &ties); // a summary that told of another place goes

// Two days change places, both by where they stand in the list.
ItineraryDays withExchanged(const ItineraryDays &days, qsizetype place, qsizetype other);

// After a change was taken back: these days as they were before it.
ItineraryDays withJourneysOf(ItineraryDays days, const ItineraryDays &former);
