#pragma once
// What the other side may have built on when its copy of a tour doesn't say which uploads it includes: another client
// wrote it, or the web service drops that member. Somebody may have built on an earlier state and have overwritten what
// was sent from here since. What theirs holds as it was before a change made here, nobody has changed there.
#include "features/tours/domain/sides.h"

QList<Json> possibleBases(const Common<Json> &common); // the latest common value comes first
