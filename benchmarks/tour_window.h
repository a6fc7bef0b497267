#pragma once
// A window over a stored tour, as its user has it open, and how long the event loop is busy with what he does there.
//     TourWindow window(tour);
//     window.open([&] { return new ItineraryList(window.scope, tour.id, {}); });
//     window.measure("scrolling by a page", 40, 16, [&](int) { window.scrollByPage(); });
#include "measure.h"

#include "core/platform/atomic_file.h"
#include "core/theme/apply_theme.h"
#include "core/widgets/scroll_view.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "settled_window.h"
#include "support/fake_platform.h"

#include <QtWidgets>

class TourWindow : public SettledWindow {
public:
    explicit TourWindow(const Tour &tour) : machine(scope) {
        applyTheme(AppTheme::dark());
        machine.connectivity->change({});
        AppUser user;
        user.id = "1";
        scope.provide(authStateProvider, AuthState::loaded(user));
        const QString folder = scope.read(tourRepositoryProvider)->getToursDirectory(user.id) + "/" + tour.id;
        writeFileAtomically(folder + "/tour.json", Json(tour.toMap()).toUtf8());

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

    template<class Work>
    void measure(const char *name, int times, int limit, const Work &work, std::function<void()> rest = [] {}) {
        ::measure(name, times, limit, work, rest);
    }

    Scope scope;

private:
    FakePlatform machine;
};
