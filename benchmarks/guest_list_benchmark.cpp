// The guest list of a show with 500 guests: its first picture, typing in it, and scrolling through it.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/shows/domain/prepared_show.h"
#include "features/shows/presentation/sheet_pages.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Tour tour = generatedTour(0);
    const auto venue = shared(generatedVenue(0));
    tour.savedVenues = {venue};
    tour.tourPlans = {shared(TourPlan{
        .itinerary = {shared(ItineraryItem{
            .day = 1, .activity = showDay, .venueName = venue->venueName, .locationName = venue->location})}})};
    tour = withShow(withShowConfirmed(tour, 1, true), venue->key(), [](ShowSchedule &show) {
        for (int i = 0; i < 500; ++i)
            show.guestList << shared(
                GuestEntry{.name = QString("Guest %1").arg(i), .plusOnes = i % 3, .notes = "Waits at the side door"});
    });
    TourWindow window(tour);
    const ShowDayData opened{itineraryOf(tour).first(), shared(tour)};

    window.measure("first picture", 9, 100, [&](int) {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        window.layout()->addWidget(new GuestListPage(window.scope, opened));
    });
    auto *name = window.findChild<QLineEdit *>();
    window.measure("a key in a name", 30, 16, [&](int i) {
        QKeyEvent key(QEvent::KeyPress, i % 2 ? Qt::Key_Backspace : Qt::Key_7, {}, i % 2 ? "\b" : "7");
        QApplication::sendEvent(name, &key);
    });
    window.measure("scrolling by a page", 12, 16, [&](int) { window.scrollByPage(); });
}
