#pragma once
// Names and places of venues count as the same when they differ at most by case or outer blanks.
#include "features/tours/domain/tour.h"

struct ItineraryItem;

QString loose(const QString &text);
QString nameAndPlace(const QString &name, const QString &place); // as one key
bool isAt(const ItineraryItem &day, const Venue &venue);

// Also when one of them leaves out the region or the country of the town: "Hall, Leeds" and "Hall, Leeds, UK".
bool isSameVenue(const ItineraryItem &day, const QString &name, const QString &place);
