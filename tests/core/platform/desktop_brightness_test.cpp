#include "core/platform/desktop_brightness.h"

#include "support/desktop_test.h"
#include "support/run_loop.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QThread>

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

public Q_SLOTS:
    QDBusVariant Read(const QString &, const QString &) { return QDBusVariant(QVariant::fromValue(QDBusVariant(1U))); }

Q_SIGNALS:
    void SettingChanged(const QString &space, const QString &key, const QDBusVariant &value);

private:
    QDBusConnection bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, "settings");
    QThread thread;
};

class DesktopBrightnessTest : public DesktopTest {};

TEST_F(DesktopBrightnessTest, isKnownAtOnceAndFollowed) {
    Settings desktop;
    Scope scope;
    EXPECT_TRUE(scope.read(desktopIsDarkProvider));
    desktop.change(2);
    EXPECT_TRUE(runUntil([&] { return !scope.read(desktopIsDarkProvider); }));
    desktop.change(1);
    EXPECT_TRUE(runUntil([&] { return scope.read(desktopIsDarkProvider); }));
}

} // namespace

#include "desktop_brightness_test.moc"
