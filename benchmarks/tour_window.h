#pragma once
// A window over a stored tour, as its user has it open, and how long the event loop is busy with what he does there.
//     TourWindow window(tour);
//     window.open([&] { return new ItineraryList(window.scope, tour.id, {}); });
//     window.measure("scrolling by a page", 40, 16, [&](int) { window.scrollByPage(); });
#include "core/platform/folders.h"
#include "core/theme/apply_theme.h"
#include "core/widgets/scroll_view.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "settled_window.h"
#include "support/fake_platform.h"

#include <QtWidgets>

#include <ctime>

class TourWindow : public SettledWindow {
public:
    explicit TourWindow(const Tour &tour) : machine(scope) {
        applyTheme(AppTheme::dark());
        machine.connectivity->change({});
        AppUser user;
        user.id = "1";
        scope.provide(authStateProvider, AuthState::loaded(user));
        const QString folder = scope.read(tourRepositoryProvider)->getToursDirectory(user.id) + "/" + tour.id;
        QDir().mkpath(folder);
        QFile file(folder + "/tour.json");
        if (!file.open(QIODevice::WriteOnly)) qFatal("%s can't be written", qUtf8Printable(file.fileName()));
        file.write(Json(tour.toMap()).toUtf8());
        file.close();

        resize(1400, 900);
        (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0);
        show();
        scope.watch(tourProvider(tour.id), this, [](const auto &) {});
        while (!scope.read(tourProvider(tour.id)).hasValue()) QCoreApplication::processEvents();
    }

    template<class Make> void open(Make make) { // alone in the window
        qDeleteAll(findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        auto *page = new QWidget;
        (new QVBoxLayout(page))->addWidget(make());
        layout()->addWidget(new ScrollView(page));
    }
    void scrollByPage() {
        auto *bar = findChild<QScrollArea *>()->verticalScrollBar();
        bar->setValue(bar->value() + 850);
    }

    // Each time with all that follows until the window is painted.
    template<class Work>
    void measure(const char *name, int times, int limit, Work work, std::function<void()> rest = [] {}) {
        QList<double> durations;
        for (int i = 0; i < times; ++i) {
            const double start = processorTime();
            work(i);
            for (int turn = 0; turn < 4; ++turn) QCoreApplication::processEvents(); // it is painted, too
            durations << processorTime() - start;
            rest();
        }
        std::ranges::sort(durations);
        qInfo("%-32s median %5.1f ms   slowest %5.1f ms   (of %d)", name, durations[times / 2], durations.last(),
              limit);
    }

    Scope scope;

private:
    static double processorTime() { // of the event loop's thread alone: storing goes on beside it
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
    }

    FakePlatform machine;
};
