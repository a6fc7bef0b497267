#include "features/onboarding/presentation/onboarding_screen.h"

#include "core/services/gmail_service.h"
#include "features/settings/providers/settings_notifier.h"
#include "support/fake_web_view.h"
#include "support/local_installation.h"
#include "support/mailbox.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

using namespace local_service;

namespace {

class OnboardingScreenTest : public ScopeFixture {
protected:
    OnboardingScreenTest() {
        service.state.accountNamed(ownerEmail)->settings = {{"themeMode", "system"}, {"emailProvider", "Outlook"}};
        Installation installation = localInstallation(service.address());
        const Installation usual = readInstallation([](auto) { return QString(); });
        installation.outlook = usual.outlook; // with sample data nobody has to sign in there
        installation.yahoo = usual.yahoo;
        scope.provide(installationProvider, installation);
        scope.provide(webViewModuleProvider, pages);
        signIn(ownerEmail);
        resultOf(scope.notifier(settingsProvider).restoreSettingsFromCloud());
        screen = std::make_unique<OnboardingScreen>(scope);
        screen->resize(1000, 700);
        showActive(*screen);
    }
    AppSettings settings() { return scope.read(settingsProvider).value(); }
    QAbstractButton *button(const QString &label) { return findShown<QAbstractButton>(*screen, label); }
    QStringList selected() { // cards of the step that is shown
        runPending();
        QStringList titles;
        for (auto *each : screen->findChildren<QAbstractButton *>())
            if (each->isChecked() && each->isVisible()) titles << each->accessibleName();
        return titles;
    }
    void goOn() { // by keyboard
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        for (auto *slide : screen->findChildren<QVariantAnimation *>()) slide->setCurrentTime(slide->duration());
        runPending();
    }
    void goToEmailStep() {
        for (int step = 0; step < 3; ++step) goOn();
    }
    const std::shared_ptr<FakeWebViewModule> pages = std::make_shared<FakeWebViewModule>();
    std::unique_ptr<OnboardingScreen> screen;
};

TEST_F(OnboardingScreenTest, ADoubleClickPassesOverNoStep) {
    const QRect forward(button("Continue")->mapTo(screen.get(), QPoint()), button("Continue")->size());
    QTest::mouseDClick(screen->windowHandle(), Qt::LeftButton, {}, forward.center());
    EXPECT_TRUE(findShown<QLabel>(*screen, "Step 2 of 5"));
}

TEST_F(OnboardingScreenTest, EachChoiceCountsAtOnce) {
    const QList<QSize> sizes{{1600, 1000}, {1000, 700}, {400, 800}};
    EXPECT_FALSE(button("Back"));
    EXPECT_EQ(selected(), QStringList("I am an Artist"));
    button("I am a Manager / Agent")->click();
    EXPECT_EQ(selected(), QStringList("I am a Manager / Agent"));
    screenshot("onboarding-1", *screen, sizes);

    goOn();
    EXPECT_EQ(selected(), QStringList("Mar 1, 2026"));
    QTest::mouseClick(button("01/03/2026"), Qt::LeftButton);
    EXPECT_EQ(settings().dateFormat, "dd/MM/yyyy");
    screenshot("onboarding-2", *screen, sizes);

    goOn();
    EXPECT_EQ(selected(), QStringList()) << "it follows the system";
    button("Light Theme")->click();
    EXPECT_EQ(selected(), QStringList("Light Theme"));
    EXPECT_EQ(scope.read(themeProvider), ThemeMode::light);
    screenshot("onboarding-3", *screen, sizes);

    goOn();
    EXPECT_EQ(selected(), QStringList("Outlook / Microsoft 365"));
    button("Default System Mail App")->click();
    EXPECT_EQ(selected(), QStringList("Default System Mail App"));
    EXPECT_EQ(settings().emailProvider, "Outlook") << "until the user goes on";
    screenshot("onboarding-4", *screen, sizes);

    goOn();
    EXPECT_EQ(settings().emailProvider, std::nullopt);
    EXPECT_TRUE(button("Launch Velquarin"));
    screenshot("onboarding-5", *screen, sizes);
    goOn();
    EXPECT_TRUE(settings().onboardingCompleted);

    const auto &stored = service.state.accountNamed(ownerEmail)->settings;
    EXPECT_TRUE(runUntil([&] { return stored[u"onboardingCompleted"] == Json(true); }));
    EXPECT_EQ(stored[u"isArtistBooking"], Json(false));
    EXPECT_EQ(stored[u"dateFormat"], "dd/MM/yyyy");
}

TEST_F(OnboardingScreenTest, WhoeverChoosesGmailCanSendFromThenOn) {
    goToEmailStep();
    button("Gmail / Google Workspace")->click();
    button("Continue")->click();
    ASSERT_TRUE(runUntil([this] { return button("Cancel"); }));
    button("Cancel")->click();
    ASSERT_TRUE(runUntil([this] { return findShown<QLabel>(*screen, "Sign-in cancelled or failed."); }));
    EXPECT_EQ(settings().emailProvider, "Outlook") << "as before";
    EXPECT_FALSE(button("Launch Velquarin"));

    button("Continue")->click();
    ASSERT_TRUE(runUntil([this] { return machine.opener->links.size() == 2; }));
    EXPECT_EQ(visit(machine.opener->links.last()), 200);
    ASSERT_TRUE(runUntil([this] { return button("Launch Velquarin"); }));
    EXPECT_EQ(settings().emailProvider, "Gmail");
    EXPECT_TRUE(resultOf(scope.read(gmailServiceProvider)->mailbox()));
}

TEST_F(OnboardingScreenTest, WebMailIsChosenOnceTheUserHasSignedInThere) {
    goToEmailStep();
    button("Yahoo Mail")->click();
    button("Continue")->click();
    runPending();
    ASSERT_EQ(pages->views.size(), 1);
    FakeWebView &page = *pages->views.last();
    EXPECT_EQ(page.loaded.last().toString(QUrl::FullyEncoded),
              "https://login.yahoo.com/?.src=ym&.done=https%3A%2F%2Fmail.yahoo.com");
    page.events.loadFinished(page.loaded.last());
    screenshot("web-mail-sign-in", *screen, {{1000, 700}, {400, 800}});
    EXPECT_FALSE(button("Launch Velquarin"));
    page.events.historyChanged(QUrl("https://mail.yahoo.com/d/folders/1"));
    ASSERT_TRUE(runUntil([this] { return button("Launch Velquarin"); }));
    EXPECT_EQ(settings().emailProvider, "Yahoo");

    button("Back")->click();
    button("Outlook / Microsoft 365")->click();
    button("Continue")->click();
    runPending();
    ASSERT_EQ(pages->views.size(), 2);
    pages->cookies["outlook.live.com"] = {"MSPAuth"}; // still signed in from before
    pages->views.last()->events.loadFinished(QUrl("https://login.live.com/"));
    EXPECT_TRUE(runUntil([this] { return settings().emailProvider == "Outlook"; }));
}

TEST_F(OnboardingScreenTest, TheUserCanGoBack) {
    goOn();
    goOn();
    button("Back")->click();
    EXPECT_TRUE(runUntil([this] { return button("Mar 1, 2026") && !button("Dark Theme"); }));
    button("Back")->click();
    EXPECT_FALSE(button("Back"));
    EXPECT_EQ(QApplication::focusWidget(), button("Continue"));
}

} // namespace
