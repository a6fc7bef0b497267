#include "features/onboarding/presentation/onboarding_screen.h"

#include "core/widgets/button.h"
#include "features/onboarding/presentation/selection_card.h"
#include "features/settings/providers/settings_notifier.h"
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
    std::unique_ptr<OnboardingScreen> screen;
};

TEST_F(OnboardingScreenTest, EachChoiceCountsAtOnce) {
    const QList<QSize> sizes{{1600, 1000}, {1000, 700}, {400, 800}};
    EXPECT_FALSE(button("Back"));
    EXPECT_EQ(selected(), QStringList("I am an Artist"));
    button("I am a Manager / Agent")->click();
    EXPECT_EQ(selected(), QStringList("I am a Manager / Agent"));
    screenshot("onboarding-1", *screen, sizes);

    goOn();
    EXPECT_EQ(selected(), QStringList("Mar 1, 2026"));
    button("01/03/2026")->click();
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
    EXPECT_FALSE(button("Gmail / Google Workspace")->isEnabled());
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
