#pragma once
// A list of venues as a table for spreadsheets.
#include "features/tours/domain/tour.h"

#include <QSet>

// In the order of the list. It says which venues the tour has saved, and for which a search found no capacity.
QString venuesAsCsv(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved,
                    const QSet<QString> &keysWithoutCapacity);

// A cell of such a table as it was before an apostrophe kept it from being run as a formula.
QString withoutGuard(const QString &cell);
