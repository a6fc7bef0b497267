#pragma once
// A signed-in user with a new tour that a screen shows:
//     class VenueTest : public TourFixture { ... };
//     change([](Tour &tour) { tour.color = "blue"; });
//     EXPECT_EQ(stored()->color, "blue");
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/scope_fixture.h"

class TourFixture : public ScopeFixture {
protected:
    TourFixture();

    QString userId() { return scope.read(signedInUserIdProvider); }
    std::shared_ptr<TourRepository> repository() { return scope.read(tourRepositoryProvider); }
    TourNotifier &notifier() { return scope.notifier(tourProvider(tourId)); }
    Shared<Tour> shown() { return scope.read(tourProvider(tourId)).value(); }
    Shared<Tour> stored() { return resultOf(repository()->getTour(ownerId, tourId)); }
    void change(const std::function<void(Tour &tour)> &edit);
    void refuseWrites(bool on); // the disk does

    template<class P> void watch(const P &provider) {
        scope.watch(provider, &screen, [](const auto &) {});
    }
    QObject screen;
    QString tourId, ownerId;
};
