#pragma once
#include "features/tours/domain/tour.h"

struct ItineraryItem;

// Names and places of venues count as the same when they differ at most by case or outer blanks.
QString loose(const QString &text);
QString nameAndPlace(const QString &name, const QString &place); // loosely, as one key
bool isAt(const ItineraryItem &day, const Venue &venue);

// One machine may have confirmed or prepared a show while another moved it, un-confirmed it or planned anew. In what is
// joined of both, the day of a venue's schedule is a confirmed show at that venue and none of its free dates.
Tour withShowsAsBooked(Tour joined);
