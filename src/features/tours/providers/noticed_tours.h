#pragma once
// The tours in the list, of which the desktop tells coming days and reminders. What a guest may not see of one is left
// out: a notice shows wherever he is.
#include "features/tours/providers/tour_list_notifier.h"

AsyncValue<TourRefs> noticedTours(Ref &ref);
inline constexpr Derived<AsyncValue<TourRefs>> noticedToursProvider{&noticedTours};
