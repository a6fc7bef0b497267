#pragma once
// A window in which a signed-in user works on the itinerary of a tour through March 2026. It is noon on the 1st.
//     open({show(2, "Hall", "Leeds, UK"), day(3, dayOff)});
//     put(new RoutePlanningForm(scope, tourId));
//     EXPECT_EQ(showsOf(tour()), "2 Hall");
#include "features/itinerary/sample_itinerary.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/dialog_fixture.h"

class ItineraryFixture : public DialogFixture {
protected:
    void open(const ItineraryDays &days, std::function<void(Tour &)> edit = {}) {
        signIn(local_service::secondOwnerEmail);
        const QString userId = scope.read(signedInUserIdProvider);
        const auto repository = scope.read(tourRepositoryProvider);
        tourId = resultOf(repository->createTour(userId, {{"name", "North"}, {"artist", "Aurora"}}))->id;
        resultOf(repository->change(userId, tourId, [&](Tour tour) {
            const Tour sample = sampleTour(days);
            tour.startDate = sample.startDate;
            tour.endDate = sample.endDate;
            tour.savedVenues = sample.savedVenues;
            tour.tourPlans = sample.tourPlans;
            if (edit) edit(tour);
            return tour;
        }));
        scope.watch(tourProvider(tourId), &window, [](const auto &) {});
        ASSERT_TRUE(runUntil([this] { return scope.read(tourProvider(tourId)).hasValue(); }));
    }
    Tour tour() { return *scope.read(tourProvider(tourId)).value(); }
    void change(TourNotifier::Change edit) { resultOf(scope.notifier(tourProvider(tourId)).change(edit)); }

    template<class W> W *put(W *widget) { // alone in the window
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        delete window.layout();
        auto *column = new QVBoxLayout(&window);
        column->setContentsMargins(20, 20, 20, 20);
        column->addWidget(widget);
        column->addStretch();
        widget->setVisible(true);
        runPending();
        return widget;
    }

    QString tourId;
};
