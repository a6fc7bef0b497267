#include "app/auth_wrapper.h"

#include "app/session_timeout_manager.h"
#include "core/platform/local_boxes.h"
#include "core/widgets/spinner.h"
#include "features/auth/presentation/login_screen.h"
#include "features/onboarding/presentation/onboarding_screen.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "support/scope_fixture.h"

#include <QtTest>
#include <QtWidgets>

using namespace local_service;
using namespace std::chrono_literals;

namespace {

class AuthWrapperTest : public ScopeFixture {
protected:
    AuthWrapperTest() { gate.show(); }

    static QString shownBy(const QWidget &gate) { // once everything has settled
        runPending();
        for (const QWidget *each : gate.findChildren<QWidget *>()) {
            if (each->objectName() == "home") return "home";
            if (dynamic_cast<const OnboardingScreen *>(each)) return "onboarding";
            if (dynamic_cast<const LoginScreen *>(each)) return "sign-in";
            if (dynamic_cast<const Spinner *>(each)) return "progress";
        }
        return "nothing";
    }
    QString shown() const { return shownBy(gate); }
    bool shows(const QString &screen) const { // now or soon
        return runUntil([&] { return shown() == screen; });
    }
    int told(const QString &message) {
        runPending();
        return int(std::ranges::count_if(gate.findChildren<QLabel *>(), [&](QLabel *label) {
            return label->text() == message && label->isVisible();
        }));
    }
    bool tells(const QString &message) {
        return runUntil([&] { return told(message) == 1; });
    }
    void signOut() { resultOf(scope.notifier(authStateProvider).logout()); }

    AuthWrapper gate{scope, [](Scope &) {
                         auto *home = new QWidget;
                         home->setObjectName("home");
                         return home;
                     }};
};

TEST_F(AuthWrapperTest, LeadsFromTheSignInToTheWorkspaceAndBack) {
    EXPECT_EQ(shown(), "sign-in");
    signIn(ownerEmail, "wrong");
    EXPECT_EQ(shown(), "sign-in");
    signIn(ownerEmail);
    EXPECT_TRUE(shows("home"));
    EXPECT_TRUE(runUntil([this] { return gate.focusWidget() && gate.focusWidget()->objectName() == "home"; }))
        << "the keyboard would be on nothing";
    scope.write(isInitialSyncingProvider, true);
    EXPECT_EQ(shown(), "progress");
    scope.write(isInitialSyncingProvider, false);
    EXPECT_TRUE(shows("home"));

    const auto question = showConfirmationDialog(&gate, "Delete Tour?", "Are you sure?", "Delete");
    signOut();
    EXPECT_EQ(shown(), "sign-in");
    EXPECT_FALSE(resultOf(question)) << "no dialog of the last user stays";
}

TEST_F(AuthWrapperTest, OnlyNewUsersAreLedThroughTheOnboarding) {
    service.fail("GET user-settings", {.held = true, .times = 1});
    signIn(ownerEmail);
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
    EXPECT_EQ(shown(), "progress") << "the settings on this machine know nothing of the user yet";
    service.release();
    EXPECT_TRUE(shows("home"));
    signOut();

    service.state.accountNamed(secondOwnerEmail)->settings = {};
    signIn(secondOwnerEmail);
    EXPECT_TRUE(shows("onboarding"));
    (void)scope.notifier(settingsProvider).completeOnboarding();
    EXPECT_TRUE(shows("home"));
}

TEST_F(AuthWrapperTest, NobodyIsGreetedAsNewBeforeTheWebServiceHasSaidSo) {
    const auto signInWithoutAnswer = [this](const QString &email) {
        for (const char *route : {"GET user-data", "GET user-settings"})
            service.fail(route, {.delivery = Fault::Reset});
        signIn(email);
        EXPECT_TRUE(shows("home"));
        service.heal();
        clock->advance(30s);
    };
    signInWithoutAnswer(ownerEmail);
    ASSERT_TRUE(runUntil([this] { return scope.read(settingsAnsweredProvider); }));
    EXPECT_EQ(shown(), "home");
    signOut();
    service.state.accountNamed(secondOwnerEmail)->settings = {};
    signInWithoutAnswer(secondOwnerEmail);
    EXPECT_TRUE(shows("onboarding"));
}

TEST_F(AuthWrapperTest, ANewUserReachesTheWorkspaceByKeyboardAlone) {
    service.state.accountNamed(ownerEmail)->settings = {};
    gate.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&gate));
    ASSERT_TRUE(shows("sign-in"));
    for (const QString &text : {ownerEmail, samplePassword}) {
        QTest::keyClicks(QApplication::focusWidget(), text);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    }
    ASSERT_TRUE(shows("onboarding"));
    ASSERT_TRUE(runUntil([this] { // the keyboard follows a moment later
        const auto screens = gate.findChildren<QWidget *>();
        return std::ranges::any_of(screens, [](const QWidget *each) {
            return dynamic_cast<const OnboardingScreen *>(each) && each->isAncestorOf(QApplication::focusWidget());
        });
    }));
    for (int step = 1; step <= 5; ++step) QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
    EXPECT_TRUE(shows("home"));
}

TEST_F(AuthWrapperTest, ShowsProgressUntilTheSessionIsChecked) {
    Scope fresh;
    FakePlatform fakes(fresh);
    fresh.provide(authStateProvider, {});
    AuthWrapper waiting(fresh, [](Scope &) { return new QWidget; });
    EXPECT_EQ(shownBy(waiting), "progress");
}

TEST_F(AuthWrapperTest, TellsOnceWhyASessionHasEnded) {
    const QString expired = "Your session has expired. Please log in again.";
    signIn(ownerEmail);
    resultOf(scope.notifier(authStateProvider).expire(expired));
    EXPECT_EQ(shown(), "sign-in");
    EXPECT_TRUE(tells(expired));
    EXPECT_EQ(scope.read(logoutReasonProvider), "");
    signIn(ownerEmail);
    signOut();
    EXPECT_EQ(told(expired), 1) << "the one of before";
}

TEST_F(AuthWrapperTest, ASessionThatExpiresWaitsUntilADialogIsDone) {
    signIn(ownerEmail);
    ASSERT_TRUE(shows("home"));
    bool holdsInput = true;
    const auto answer = CustomAppDialog::show<QString>(&gate, {.title = "New Venue"}, [&holdsInput](auto close) {
        close.holdsInput([&holdsInput] { return holdsInput; });
        return new QLabel("The Larks");
    });
    const auto expire = [this] { resultOf(scope.notifier(authStateProvider).expire("over")); };
    for (int i = 0; i < 2; ++i) expire();
    clock->advance(5s);
    EXPECT_EQ(shown(), "home");
    EXPECT_FALSE(answer.ready());

    service.stop(); // he is on the road by then, and couldn't come back
    holdsInput = false;
    clock->advance(1s);
    EXPECT_FALSE(runUntil([this] { return shown() != "home"; }, 300ms));
    service.start();
    holdsInput = true;
    expire();
    holdsInput = false;
    clock->advance(1s);
    EXPECT_TRUE(shows("sign-in"));
    EXPECT_TRUE(tells("over"));
}

TEST_F(AuthWrapperTest, ASessionThatWaitedForADialogTakesNoNewOneWithIt) {
    signIn(ownerEmail);
    ASSERT_TRUE(shows("home"));
    (void)CustomAppDialog::show<QString>(&gate, {.title = "New Venue"}, [](auto close) {
        close.holdsInput([] { return true; });
        return new QLabel("The Larks");
    });
    resultOf(scope.notifier(authStateProvider).expire("over"));
    signOut();
    clock->advance(500ms);
    signIn(ownerEmail);
    ASSERT_TRUE(shows("home"));
    clock->advance(1s);
    EXPECT_EQ(told("over"), 0);
    EXPECT_EQ(shown(), "home");
}

TEST_F(AuthWrapperTest, ThePointerKeepsASessionAliveAndKeysDoNot) {
    SessionTimeoutManager timeout(scope, &gate);
    const auto rest = [this](std::chrono::hours time) {
        for (; time > 0h; time -= 1h) clock->advance(1h);
        runPending();
    };
    const auto reminders = scope.read(localBoxesProvider)->open("notifications");
    (void)reminders->set("user", "7");
    signIn(ownerEmail);
    rest(24h * 29);
    QTest::mouseMove(&gate, {5, 5});
    rest(24h * 29);
    EXPECT_TRUE(shows("home"));
    QTest::keyClick(&gate, Qt::Key_A);
    rest(24h);
    EXPECT_TRUE(tells("Session timed out due to inactivity."));
    EXPECT_EQ(reminders->value("user"), Json("7")) << "he is to come back";
    EXPECT_EQ(shown(), "sign-in");
    rest(24h * 31);
    EXPECT_EQ(shown(), "sign-in");
}

TEST_F(AuthWrapperTest, OfflineNoSessionEndsUntilTheNetworkIsBack) {
    SessionTimeoutManager timeout(scope, &gate);
    signIn(ownerEmail);
    ASSERT_TRUE(shows("home"));
    service.stop();
    machine.connectivity->change({});
    for (int hour = 0; hour < 24 * 31; ++hour) clock->advance(1h);
    Q_EMIT qApp->applicationStateChanged(Qt::ApplicationActive);
    EXPECT_FALSE(runUntil([this] { return shown() != "home"; }, 300ms));
    QTest::mouseMove(&gate, {7, 7}); // he reads on
    service.start();
    machine.connectivity->change({Connection::Wifi});
    EXPECT_TRUE(tells("Your session has expired after 30 days. Please log in again."));
    EXPECT_EQ(shown(), "sign-in");
}

TEST_F(AuthWrapperTest, AnOldSessionEndsWhenTheWindowComesBack) {
    SessionTimeoutManager timeout(scope, &gate);
    signIn(ownerEmail);
    clock->advance(24h * 30 - 1ms);
    QTest::mouseMove(&gate, {9, 9});
    Q_EMIT qApp->applicationStateChanged(Qt::ApplicationActive);
    EXPECT_TRUE(shows("home"));
    clock->advance(1ms);
    Q_EMIT qApp->applicationStateChanged(Qt::ApplicationActive);
    EXPECT_TRUE(tells("Your session has expired after 30 days. Please log in again."));
    EXPECT_EQ(shown(), "sign-in");
}

} // namespace
