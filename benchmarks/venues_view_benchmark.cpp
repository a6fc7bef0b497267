// The Venues view of a tour with 2,000 saved venues: its first picture, and a day of the itinerary that is changed while
// the view is out of sight.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/widgets/itinerary_list.h"
#include "features/planner/presentation/venues_view.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Tour tour = generatedTour(0);
    TourPlan plan;
    for (int i = 0; i < 2000; ++i) tour.savedVenues << shared(generatedVenue(i));
    for (int i = 0; i < 365; ++i)
        plan.itinerary << shared(ItineraryItem{.day = i + 1,
                                               .date = DateTime(QDate(2026, 3, 1).addDays(i)),
                                               .activity = "Show Day",
                                               .venueName = tour.savedVenues[i]->venueName,
                                               .locationName = tour.savedVenues[i]->location});
    tour.tourPlans = {shared(plan)};
    TourWindow window(tour);

    std::optional<Task<TourOutcome>> storing;
    const auto change = [&](int i) {
        storing = window.scope.notifier(tourProvider(tour.id)).change([i](Tour tour) {
            return withShowConfirmed(std::move(tour), 2, i % 2 == 0);
        });
    };
    const auto store = [&storing] {
        while (!storing->ready()) QCoreApplication::processEvents();
    };
    const auto makeList = [&] { return new ItineraryList(window.scope, tour.id, {}); };
    window.open(makeList);
    window.measure("a changed day", 30, 16, change, store);
    VenuesView *view = nullptr;
    window.measure("first picture of the venues", 9, 100,
                   [&](int) { window.open([&] { return view = new VenuesView(window.scope, tour.id, [] {}); }); });
    view->hide();
    view->parentWidget()->layout()->addWidget(makeList());
    window.measure("a changed day beside them", 30, 16, change, store);
}
