// The itinerary of a year with 2,000 saved venues: its first picture as list and as calendar, a day that is changed, and
// one that is dragged over the list, each with all that follows until the window is painted. Then the shortlist of those
// venues.
#include "generated_tour.h"

#include "core/platform/folders.h"
#include "core/theme/apply_theme.h"
#include "core/widgets/scroll_view.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/itinerary/domain/itinerary_changes.h"
#include "features/itinerary/widgets/day_handle.h"
#include "features/itinerary/widgets/itinerary_calendar.h"
#include "features/itinerary/widgets/itinerary_list.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/widgets/shortlist_section.h"
#include "support/fake_platform.h"

#include <QtWidgets>

#include <ctime>

namespace {

constexpr int days = 365, venues = 2000;

Tour yearOfShows() {
    Tour tour = generatedTour(0);
    TourPlan plan;
    for (int i = 0; i < venues; ++i) tour.savedVenues << shared(generatedVenue(i));
    for (int i = 0; i < days; ++i) {
        const Venue &venue = *tour.savedVenues[i * 5];
        const bool isShow = i % 3 != 2;
        plan.itinerary << shared(ItineraryItem{.day = i + 1,
                                               .date = DateTime(QDate(2026, 3, 1).addDays(i)),
                                               .activity = isShow ? "Show Day" : "Travel Day",
                                               .venueName = isShow ? venue.venueName : QString(),
                                               .locationName = venue.location,
                                               .summary = "Short drive; load in through the yard.",
                                               .confirmed = isShow && venue.confirmedSchedule});
    }
    tour.tourPlans = {shared(plan)};
    return tour;
}

double processorTime() { // of the event loop's thread alone: storing goes on beside it
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

void settle(QWidget &window) {
    for (int i = 0; i < 3; ++i) QCoreApplication::processEvents();
    window.repaint();
}

template<class Work>
void measure(const char *name, int times, int limit, QWidget &window, Work work, std::function<void()> rest = [] {}) {
    QList<double> durations;
    for (int i = 0; i < times; ++i) {
        const double start = processorTime();
        work(i);
        settle(window);
        durations << processorTime() - start;
        rest();
    }
    std::ranges::sort(durations);
    qInfo("%-32s median %5.1f ms   slowest %5.1f ms   (of %d)", name, durations[times / 2], durations.last(), limit);
}

void drag(QWidget *handle, QEvent::Type type, QPoint pointer) {
    QMouseEvent event(type, handle->mapFromGlobal(pointer), pointer, Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(handle, &event);
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyTheme(AppTheme::dark());
    Scope scope;
    FakePlatform machine(scope);
    machine.connectivity->change({});
    AppUser user;
    user.id = "1";
    scope.provide(authStateProvider, AuthState::loaded(user));
    const Tour tour = yearOfShows();
    const QString folder = scope.read(tourRepositoryProvider)->getToursDirectory(user.id) + "/" + tour.id;
    QDir().mkpath(folder);
    QFile file(folder + "/tour.json");
    if (!file.open(QIODevice::WriteOnly)) qFatal("%s can't be written", qUtf8Printable(file.fileName()));
    file.write(Json(tour.toMap()).toUtf8());
    file.close();

    QWidget window;
    window.resize(1400, 900);
    (new QVBoxLayout(&window))->setContentsMargins(0, 0, 0, 0);
    window.show();
    scope.watch(tourProvider(tour.id), &window, [](const auto &) {});
    while (!scope.read(tourProvider(tour.id)).hasValue()) QCoreApplication::processEvents();

    const auto open = [&](auto make) {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        auto *page = new QWidget;
        (new QVBoxLayout(page))->addWidget(make());
        window.layout()->addWidget(new ScrollView(page));
    };
    measure("first picture of the calendar", 9, 100, window,
            [&](int) { open([&] { return new ItineraryCalendarView(scope, tour.id, {}); }); });
    measure("first picture of the list", 9, 100, window,
            [&](int) { open([&] { return new ItineraryList(scope, tour.id, {}); }); });
    std::optional<Task<TourOutcome>> storing;
    const auto change = [&](int i) {
        storing = scope.notifier(tourProvider(tour.id)).change([i](Tour tour) {
            return withShowConfirmed(std::move(tour), 2, i % 2 == 0);
        });
    };
    measure("a changed day in the list", 30, 16, window, change, [&storing] {
        while (!storing->ready()) QCoreApplication::processEvents();
    });

    QWidget *handle = nullptr;
    for (QWidget *each : window.findChildren<QWidget *>())
        if (!handle && dynamic_cast<DayHandle *>(each) && each->isVisible()) handle = each;
    const QPoint start = handle->mapToGlobal(handle->rect().center());
    drag(handle, QEvent::MouseButtonPress, start);
    drag(handle, QEvent::MouseMove, start + QPoint(0, 40));
    measure("a step of a drag", 120, 16, window,
            [&](int i) { drag(handle, QEvent::MouseMove, start + QPoint(i % 9, 40 + 6 * (i % 100))); });
    drag(handle, QEvent::MouseButtonRelease, start);
    const auto scroll = [&window](int) {
        auto *bar = window.findChild<QScrollArea *>()->verticalScrollBar();
        bar->setValue(bar->value() + 850);
    };
    measure("scrolling by a page", 40, 16, window, scroll);

    measure("first picture of the shortlist", 9, 100, window, [&](int) {
        open([&] {
            auto *section = new ShortlistSection(scope, tour.id, [] {});
            section->beginExpanded(true);
            return section;
        });
    });
    measure("scrolling it by a page", 200, 16, window, scroll);
    auto &filters = scope.notifier(venueFiltersProvider(tour.id));
    measure("a key in its search", 30, 16, window,
            [&filters](int i) { filters.setSavedListSearchTerm(QString::number(i % 10)); });
}
