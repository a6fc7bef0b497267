#include "core/platform/desktop_settings.h"

#include "core/theme/apply_theme.h"
#include "support/desktop_test.h"
#include "support/run_loop.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QThread>
#include <QWidget>

namespace {

constexpr auto path = "/org/freedesktop/portal/desktop";

// The desktop's settings, in a thread of their own: the application waits for their answer before its first picture.
class Settings : public QObject {
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.Settings")
public:
    Settings() {
        moveToThread(&thread);
        thread.start();
        EXPECT_TRUE(
            bus.registerObject(path, this, QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals));
        EXPECT_TRUE(bus.registerService("org.freedesktop.portal.Desktop"));
    }
    ~Settings() override {
        thread.quit();
        thread.wait();
    }
    void change(uint scheme) {
        Q_EMIT SettingChanged("org.freedesktop.appearance", "color-scheme", QDBusVariant(scheme));
    }
    void enlargeTexts(double factor) {
        Q_EMIT SettingChanged("org.gnome.desktop.interface", "text-scaling-factor", QDBusVariant(factor));
    }

public Q_SLOTS:
    QDBusVariant Read(const QString &, const QString &key) {
        const QVariant value = key == "color-scheme" ? QVariant(1U) : QVariant(1.25);
        return QDBusVariant(QVariant::fromValue(QDBusVariant(value)));
    }

Q_SIGNALS:
    void SettingChanged(const QString &space, const QString &key, const QDBusVariant &value);

private:
    QDBusConnection bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, "settings");
    QThread thread;
};

class DesktopSettingsTest : public DesktopTest {};

TEST_F(DesktopSettingsTest, BrightnessIsKnownAtOnceAndFollowed) {
    Settings desktop;
    Scope scope;
    EXPECT_TRUE(scope.read(desktopIsDarkProvider));
    desktop.change(2);
    EXPECT_TRUE(runUntil([&] { return !scope.read(desktopIsDarkProvider); }));
    desktop.change(1);
    EXPECT_TRUE(runUntil([&] { return scope.read(desktopIsDarkProvider); }));
}

TEST_F(DesktopSettingsTest, LargerTextsAreTakenOver) {
    Settings desktop;
    Scope scope;
    QWidget window;
    followThemeMode(scope, &window);
    EXPECT_EQ(textScale(), 1.25);
    desktop.enlargeTexts(1.5);
    EXPECT_TRUE(runUntil([&] { return textScale() == 1.5; }));
    applyTheme(AppTheme::light());
}

TEST_F(DesktopSettingsTest, ADesktopThatKnowsNoneLeavesTextsAsTheyAre) {
    EXPECT_EQ(Scope().read(desktopTextScaleProvider), 1);
}

} // namespace

#include "desktop_settings_test.moc"
