#pragma once
// What the bar above the open tour tells.
#include "core/state/scope.h"
#include "features/workspace/domain/tour_heading.h"

TourHeading headingOfOpenTour(Ref &ref);
inline constexpr Derived<TourHeading> tourHeadingProvider{&headingOfOpenTour, whileWatched};

EditAccess accessOfUser(Ref &ref, const QString &tourId);
inline constexpr DerivedFamily<EditAccess> editAccessProvider{&accessOfUser, whileWatched};
