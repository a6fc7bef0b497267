// The workspace of a user with 1,000 tours, 20 of which hold 2,000 venues: one key typed in the sidebar's search, and a
// click that opens another of the large tours, each with all that follows until the window is painted.
#include "generated_tour.h"

#include "core/platform/folders.h"
#include "core/theme/apply_theme.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/workspace/presentation/main_scaffold.h"
#include "features/workspace/presentation/tour_list_view.h"
#include "features/workspace/providers/sidebar_providers.h"
#include "support/fake_platform.h"

#include <QtWidgets>

#include <ctime>

namespace {

constexpr int allTours = 1000, largeTours = 20, venues = 2000;

void settle() {
    for (int i = 0; i < 5; ++i) {
        QCoreApplication::processEvents();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

// Tells whether the list was painted while something was measured.
class PaintCounter : public QObject {
public:
    explicit PaintCounter(QWidget *watched) : QObject(watched) { watched->installEventFilter(this); }
    int paints = 0;

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        paints += event->type() == QEvent::Paint;
        return false;
    }
};

void storeTours(const QString &folder) {
    Tour tour = generatedTour(venues);
    for (int i = 0; i < allTours; ++i) {
        if (i == largeTours) {
            tour = generatedTour(0);
            tour.startCity = "Leeds, UK";
        }
        tour.id = "tour_" + QString::number(1'760'000'000'000 + i);
        tour.name = "Tour " + QString::number(i);
        tour.createdAt = DateTime(QDate(2026, 1, 1)).addDays(-i); // the large ones are listed first
        QDir().mkpath(folder + "/" + tour.id);
        QFile file(folder + "/" + tour.id + "/tour.json");
        if (!file.open(QIODevice::WriteOnly)) qFatal("%s can't be written", qUtf8Printable(file.fileName()));
        file.write(Json(tour.toMap()).toUtf8());
    }
}

template<class Work> void measure(const char *name, int times, int limit, const PaintCounter &list, Work work) {
    QList<double> durations;
    const int before = list.paints;
    for (int i = 0; i < times; ++i) {
        const std::clock_t start = std::clock(); // of the processor: other programs don't count
        work(i);
        settle();
        durations << double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
    }
    std::ranges::sort(durations);
    qInfo("%-36s median %5.1f ms   slowest %5.1f ms   (of %d)   %d pictures of the list in %d steps", name,
          durations[times / 2], durations.last(), limit, list.paints - before, times);
}

void type(QLineEdit &field, int number) { // a search for tours, then back to all of them
    const QString text = "tour 12";
    const bool isBack = number / text.size() % 2;
    QKeyEvent press(QEvent::KeyPress, isBack ? Qt::Key_Backspace : Qt::Key_A, Qt::NoModifier,
                    isBack ? QString() : text.mid(number % text.size(), 1));
    QCoreApplication::sendEvent(&field, &press);
}

void click(TourListView &list, int row) {
    const QPointF place = list.visualRect(list.model()->index(row, 0)).center();
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        QMouseEvent event(type, place, list.viewport()->mapToGlobal(place), Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(list.viewport(), &event);
    }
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
    storeTours(scope.read(tourRepositoryProvider)->getToursDirectory(user.id));

    MainScaffold workspace(scope);
    workspace.resize(1400, 900);
    workspace.show();
    while (scope.read(tourListProvider).value().size() < allTours) settle();
    auto &list = dynamic_cast<TourListView &>(*workspace.findChild<QListView *>());
    const auto *pictures = new PaintCounter(list.viewport());
    QLineEdit &search = *workspace.findChild<QLineEdit *>();

    measure("one key in the search", 140, 16, *pictures, [&](int i) { type(search, i); });
    TourFilters filters;
    filters.countries = QStringList{"Germany", "United Kingdom"}; // for which all venues of the large tours are read
    scope.write(sidebarFiltersProvider, filters);
    settle();
    measure("one key, with a filter by country", 140, 16, *pictures, [&](int i) { type(search, i); });
    scope.write(sidebarFiltersProvider, {});
    settle();
    measure("opening another large tour", 40, 100, *pictures, [&](int i) { click(list, i % 2); });
    if (scope.read(activeTourIdProvider).isEmpty()) qFatal("no tour was opened");
}
