#pragma once
// Candidates that a user has removed from a tour. When copies of a tour are joined candidates are only ever added, and
// each machine has tables of its own. So the tour itself names those that are gone, in a member that older versions hand
// on. Whoever finds one again takes its name out; the list stays then, though it is empty, for others have to learn of it.
#include "features/tours/domain/tour.h"

QSet<QString> removedCandidates(const Tour &tour); // see Venue::key(); one of them may have been saved since
Tour withCandidatesRemoved(Tour tour, const QSet<QString> &keys);
Tour withCandidatesAllowed(Tour tour, const QSet<QString> &keys); // which have been found again

// An older version may have put them back.
Tour withoutRemovedCandidates(Tour tour);
