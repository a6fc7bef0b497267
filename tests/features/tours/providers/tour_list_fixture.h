#pragma once
// The signed-in user's tours, kept in step with a local web service.
#include "features/tours/providers/tour_list_notifier.h"
#include "support/scope_fixture.h"

class TourListFixture : public ScopeFixture {
protected:
    TourListFixture() { scope.read(tourListProvider); }
    TourListNotifier &list() { return scope.notifier(tourListProvider); }
    TourRefs tours() { return scope.read(tourListProvider).value(); }
};
