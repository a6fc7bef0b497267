#pragma once
// Copies that don't say which uploads they include, or not all of them: another client wrote them, or the web service
// drops that member. What such a copy was built on can only be narrowed down to the kept copies from a certain one on.
// All of these go to the join, where doubt keeps work (possible_bases.h).
#include "features/tours/data/compared_copy.h"

bool isVague(const TourLineage &theirs, const CommonState &common, const QList<TourState> &known);
qsizetype firstPossible(const ComparedCopy &copy, const CommonState &common, Instant now); // place among the kept ones

// The web service changes a tour under the name that it has. So an upload may come again that was changed since.
bool isUnderOldName(const ComparedCopy &copy);
