#pragma once
// On which days of a tour a venue is free, from the dates for which gig sites list events there.
#include "features/tours/domain/tour.h"

bool isLookupableVenueId(const QString &id); // one of the gig site's

// Why the dates of a tour can't be looked up. Empty when they can.
QString availabilityProblem(const Tour &tour, QDate today);

QList<QDate> freeDates(const Tour &tour, const QList<QDate> &busy, QDate today); // past days are none

// Whether a venue answered its show's advance, or its state is another, since then.
bool hasNewAnswers(const Tour &before, const Tour &now);
