// The list of 300 tours and the overview of one with 365 days and 200 venues: until each stands, a key typed in the
// search, and a step of a drag over a road of 20,000 points.
#include "features/navigation/providers/navigation_providers.h"
#include "features/tour_overview/presentation/tours_list_page.h"
#include "features/tour_overview/presentation/view_tour_page.h"
#include "features/tour_overview/widgets/tour_map.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "generated_tour.h"
#include "tour_window.h"

namespace {

constexpr int allTours = 300, venues = 200, roadPoints = 20'000;

Tour throughEurope() { // some 150 km a day
    Tour tour = yearOfShows(venues);
    QRandomGenerator random(1);
    Records<Venue> placed;
    TourPlan plan = *tour.tourPlans.first();
    for (qsizetype i = 0; i < tour.savedVenues.size(); ++i) {
        Venue venue = *tour.savedVenues[i];
        venue.location = "Town " + QString::number(i) + ", Country " + QString::number(i % 20);
        const int row = int(i) / 14, column = int(i) % 14;
        venue.latitude = QString::number(42 + row * 1.1 + random.bounded(0.5));
        venue.longitude = QString::number(-3 + (row % 2 ? 13 - column : column) * 1.8 + random.bounded(0.5));
        placed << shared(venue);
    }
    for (qsizetype i = 0; i < plan.itinerary.size(); ++i) {
        ItineraryItem day = *plan.itinerary[i];
        const Venue &venue = *placed[i * venues / plan.itinerary.size()];
        day.locationName = venue.location;
        if (!day.venueName.isEmpty()) day.venueName = venue.venueName;
        plan.itinerary[i] = shared(day);
    }
    tour.savedVenues = placed;
    tour.tourPlans = {shared(plan)};
    return tour;
}

QList<GeoPoint> road() {
    QList<GeoPoint> points;
    for (int i = 0; i < roadPoints; ++i) {
        const double way = double(i) / roadPoints;
        points << GeoPoint{42 + 16 * way + std::sin(way * 90), -3 + 25 * std::abs(std::sin(way * 12))};
    }
    return points;
}

void send(QWidget &map, QEvent::Type type, QPointF pointer) {
    QMouseEvent event(type, pointer, map.mapToGlobal(pointer), Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(&map, &event);
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    const Tour tour = throughEurope();
    TourWindow window(tour);
    TourRefs tours;
    for (int i = 0; i < allTours; ++i) {
        Tour each = tour;
        each.id = "tour_" + QString::number(i);
        each.name = "Tour " + QString::number(i);
        tours << shared(each);
    }
    window.scope.provide(tourListProvider, AsyncValue<TourRefs>::loaded(tours));
    window.measure("the list of 300 tours", 20, 50,
                   [&](int) { window.open([&] { return new ToursListPage(window.scope); }); });
    const QString text = "tour 12";
    window.measure("a key in its search", 70, 16, [&](int i) {
        window.scope.write(tourSearchQueryProvider, text.left(i % (text.size() + 1)));
        QCoreApplication::processEvents();
        window.repaint();
    });

    window.scope.write(viewTourMapHeightProvider, 600);
    window.scope.write(viewTourItineraryHeightProvider, 450);
    window.measure("the overview of a year", 20, 100,
                   [&](int) { window.open([&] { return new ViewTourPage(window.scope, tour.id); }); });
    auto &map = *window.findChild<TourMap *>();
    window.measure("painting its map again", 20, 16, [&](int) { map.repaint(); });
    map.setLines({{.points = road(), .color = Qt::blue}});
    send(map, QEvent::MouseButtonPress, {700, 300});
    window.measure("a step of a drag over its road", 200, 16, [&](int i) {
        send(map, QEvent::MouseMove, QPointF(700 + 6 * (i % 60), 300 + 3 * (i % 60)));
        window.repaint();
    });
}
