// Clicks, types and leaves at random, as nobody would plan it: a slow web service answers pages that are gone, users sign
// out under a menu, windows close in the middle of work. The sanitizers tell what that breaks. To look for more:
//     CLICKS=200 RUNS=50 ./test random_clicks
#include "app/velquarin_app.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/histories.h"
#include "support/local_installation.h"
#include "support/mailbox.h"
#include "support/scope_fixture.h"

#include <QtTest>
#include <QtWidgets>

#include <random>

using namespace std::chrono_literals;

namespace {

class Monkey {
public:
    explicit Monkey(unsigned seed) : random(seed) {
        service.start();
        service.fail("*", {.delay = 1ms * upTo(400)});
        scope.provide(installationProvider, localInstallation(service.address()));
        signInToMailbox(*machine.secrets);
        menus.callOnTimeout([this] { useMenu(); });
        menus.start(200ms);
        openWindow();
    }

    void signIn() {
        const auto isThere = [this] { return scope.read(initialAuthCheckCompleted); };
        const auto hasTours = [this] {
            return scope.read(tourListProvider).hasValue() && !scope.read(isInitialSyncingProvider);
        };
        ASSERT_TRUE(runUntil(isThere));
        resultOf(scope.notifier(authStateProvider).login(local_service::ownerEmail, local_service::samplePassword));
        ASSERT_TRUE(runUntil(hasTours));
        openTour();
    }

    void act() {
        const int what = upTo(100);
        if (what < 75)
            click();
        else if (what < 88)
            type();
        else if (what < 93)
            window->resize(350 + upTo(1400), 500 + upTo(500));
        else if (what < 97)
            openTour();
        else if (what < 99)
            signOut();
        else
            openWindow();
        if (upTo(3) == 0)
            QTest::qWait(upTo(100));
        else
            runPending();
    }

    void leave() { window.reset(); }

private:
    int upTo(int bound) { return int(random() % unsigned(bound)); }
    template<class T> const T &oneOf(const QList<T> &all) { return all[upTo(int(all.size()))]; }

    void openWindow() {
        window.reset();
        window = std::make_unique<VelquarinApp>(scope);
        window->show();
        window->activateWindow();
    }

    void openTour() {
        const auto tours = scope.read(tourListProvider);
        if (!tours.hasValue() || tours.value().isEmpty()) return;
        const QString tour = oneOf(tours.value())->id;
        scope.write(selectedTourIdProvider, tour);
        scope.write(activeTourIdProvider, tour);
        scope.write(selectedTabIndexProvider, upTo(5));
    }

    void signOut() {
        (void)scope.notifier(authStateProvider).logout();
        QTest::qWait(upTo(50));
        signIn();
    }

    void click() {
        QList<QPointer<QWidget>> reachable;
        for (auto *button : window->findChildren<QAbstractButton *>()) {
            const QWidget *hit = window->childAt(button->mapTo(window.get(), button->rect().center()));
            if (button->isVisible() && button->isEnabled() && (hit == button || button->isAncestorOf(hit)))
                reachable << button;
        }
        if (reachable.isEmpty()) return;
        const QPointer<QWidget> button = oneOf(reachable);
        QTest::mousePress(button, Qt::LeftButton); // may open a menu, under which the button goes
        if (button) QTest::mouseRelease(button, Qt::LeftButton);
    }

    void type() {
        const QPointer<QWidget> field = QApplication::focusWidget();
        if (!field) return;
        QTest::keyClick(field, oneOf(QList{Qt::Key_Tab, Qt::Key_Return, Qt::Key_Escape, Qt::Key_Down, Qt::Key_Delete,
                                           Qt::Key_Space, Qt::Key_A, Qt::Key_1}));
    }

    void useMenu() { // which runs a loop of its own
        const auto menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        if (!menu) return;
        if (upTo(4) == 0) (void)scope.notifier(authStateProvider).logout();
        menu->close();
    }

    std::mt19937 random;
    local_service::LocalService service;
    Scope scope;
    FakePlatform machine{scope};
    QTimer menus;
    std::unique_ptr<VelquarinApp> window;
};

} // namespace

TEST(RandomClicks, EndNothing) {
    const int runs = chosenNumber("RUNS", 1), clicks = chosenNumber("CLICKS", 40), first = chosenNumber("SEED", 1);
    for (int seed = first; seed < first + runs; ++seed) {
        SCOPED_TRACE(seed);
        beQuiet(runs > 1);
        auto *monkey = new Monkey(unsigned(seed)); // stays: work without an owner may go on, as it can't in the program
        monkey->signIn();
        for (int i = 0; i < clicks; ++i) monkey->act();
        monkey->leave();
        runPending();
    }
}
