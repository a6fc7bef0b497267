#include "core/platform/desktop_settings.h"

#include "core/platform/session_bus.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QGuiApplication>
#include <QScreen>

namespace {

constexpr auto service = "org.freedesktop.portal.Desktop", path = "/org/freedesktop/portal/desktop",
               interface = "org.freedesktop.portal.Settings";
constexpr int patience = 200; // ms; the first picture waits for it

// Some desktops wrap the value twice.
double numberIn(QVariant value) {
    while (value.userType() == qMetaTypeId<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
    return value.toDouble();
}

class DesktopNumber : public Notifier<double> { // 0 where the desktop doesn't know it
    Q_OBJECT
public:
    DesktopNumber(Ref &ref, const QString &name)
        : Notifier(ref, 0), space(name.section('/', 0, 0)), key(name.section('/', 1)) {}

    void started() override {
        auto bus = QDBusConnection::sessionBus();
        if (!bus.isConnected()) return;
        auto question = QDBusMessage::createMethodCall(service, path, interface, "Read");
        question.setArguments({space, key});
        const QDBusMessage reply = bus.call(question, QDBus::Block, patience);
        if (reply.type() == QDBusMessage::ReplyMessage) setState(numberIn(reply.arguments().value(0)));
        if (QDBusError(reply).type() == QDBusError::NoReply) (void)askAgain(); // it is only starting
        bus.connect(service, path, interface, "SettingChanged", this, SLOT(changed(QString, QString, QDBusVariant)));
    }

    Task<> askAgain() {
        const BusMethod read{service, path, interface, "Read"};
        const QVariantList answer = co_await callSessionBus(read, {space, key}, std::chrono::seconds(60));
        setState(numberIn(answer.value(0)));
    }

private Q_SLOTS:
    void changed(const QString &changedSpace, const QString &changedKey, const QDBusVariant &value) {
        if (changedSpace == space && changedKey == key) setState(numberIn(value.variant()));
    }

private:
    const QString space, key;
};

constexpr NotifierFamily<DesktopNumber> desktopNumberProvider;

} // namespace

bool isDesktopDark(Ref &ref) {
    return ref.watch(desktopNumberProvider("org.freedesktop.appearance/color-scheme")) == 1;
}

double desktopTextScale(Ref &ref) {
    const QScreen *screen = QGuiApplication::primaryScreen();
    const bool isKnown = QGuiApplication::platformName() == "xcb" || !screen || screen->logicalDotsPerInch() != 96;
    if (isKnown) return 1;
    const double scale = ref.watch(desktopNumberProvider("org.gnome.desktop.interface/text-scaling-factor"));
    return scale > 0 ? std::clamp(scale, 0.5, 3.0) : 1;
}

#include "desktop_settings.moc"
