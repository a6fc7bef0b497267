#include "core/providers/theme_notifier.h"

#include "core/platform/desktop_settings.h"
#include "core/theme/apply_theme.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <QWidget>
#include <gtest/gtest.h>

namespace {

class ThemeNotifierTest : public testing::Test {
protected:
    Scope scope;
    FakePlatform machine{scope};
    std::shared_ptr<KeyValueStore> box = machine.boxes->open("settings");
};

TEST_F(ThemeNotifierTest, beginsWithWhatIsStored) {
    const QList<std::pair<Json, ThemeMode>> cases{
        {{}, ThemeMode::dark},
        {"ThemeMode.system", ThemeMode::system},
        {"ThemeMode.light", ThemeMode::light},
        {"ThemeMode.dark", ThemeMode::dark},
        {"light", ThemeMode::dark},
        {3, ThemeMode::dark},
    };
    for (const auto &[stored, mode] : cases) {
        (void)box->set("theme_mode", stored);
        Scope fresh;
        fresh.provide(localBoxesProvider, machine.boxes);
        EXPECT_EQ(fresh.read(themeProvider), mode) << stored.text().toStdString();
    }
}

TEST_F(ThemeNotifierTest, storesAChangeAndTellsTheSettingsOnce) {
    QStringList recorded;
    ThemeNotifier &theme = scope.notifier(themeProvider);
    theme.recordIn([&](const QString &mode) {
        recorded << mode;
        (void)theme.setTheme(ThemeMode::light); // the settings hand it back
    });
    resultOf(theme.setTheme(ThemeMode::dark));
    EXPECT_FALSE(box->contains("theme_mode")) << "dark it was already";
    resultOf(theme.setTheme(ThemeMode::light));
    EXPECT_EQ(box->value("theme_mode"), "ThemeMode.light");
    EXPECT_EQ(recorded, QStringList{"ThemeMode.light"});
}

TEST_F(ThemeNotifierTest, windowsFollowTheModeAndTheDesktop) {
    scope.provide(desktopIsDarkProvider, false);
    QWidget window;
    followThemeMode(scope, &window);
    EXPECT_TRUE(AppTheme::current().isDark());
    (void)scope.notifier(themeProvider).setTheme(ThemeMode::system);
    runPending();
    EXPECT_FALSE(AppTheme::current().isDark());
    scope.provide(desktopIsDarkProvider, true);
    runPending();
    EXPECT_TRUE(AppTheme::current().isDark());
}

} // namespace
