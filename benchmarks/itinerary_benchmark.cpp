// The itinerary of a year with 2,000 saved venues: its first picture as list and as calendar, a day that is changed, and
// one that is dragged over the list, each with all that follows until the window is painted.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/widgets/day_handle.h"
#include "features/itinerary/widgets/itinerary_calendar.h"
#include "features/itinerary/widgets/itinerary_list.h"

namespace {

void drag(QWidget *handle, QEvent::Type type, QPoint pointer) {
    QMouseEvent event(type, handle->mapFromGlobal(pointer), pointer, Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(handle, &event);
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    const Tour tour = yearOfShows(2000);
    TourWindow window(tour);
    Scope &scope = window.scope;

    window.measure("first picture of the calendar", 9, 100,
                   [&](int) { window.open([&] { return new ItineraryCalendarView(scope, tour.id, {}); }); });
    window.measure("first picture of the list", 9, 100,
                   [&](int) { window.open([&] { return new ItineraryList(scope, tour.id, {}); }); });
    std::optional<Task<TourOutcome>> storing;
    const auto change = [&](int i) {
        storing = scope.notifier(tourProvider(tour.id)).change([i](Tour tour) {
            return withShowConfirmed(std::move(tour), 2, i % 2 == 0);
        });
    };
    window.measure("a changed day in the list", 30, 16, change, [&storing] {
        while (!storing->ready()) QCoreApplication::processEvents();
    });

    QWidget *handle = nullptr;
    for (QWidget *each : window.findChildren<QWidget *>())
        if (!handle && dynamic_cast<DayHandle *>(each) && each->isVisible()) handle = each;
    const QPoint start = handle->mapToGlobal(handle->rect().center());
    drag(handle, QEvent::MouseButtonPress, start);
    drag(handle, QEvent::MouseMove, start + QPoint(0, 40));
    window.measure("a step of a drag", 120, 16,
                   [&](int i) { drag(handle, QEvent::MouseMove, start + QPoint(i % 9, 40 + 6 * (i % 100))); });
    drag(handle, QEvent::MouseButtonRelease, start);
    window.measure("scrolling by a page", 40, 16, [&window](int) { window.scrollByPage(); });
}
