#include "core/platform/desktop_brightness.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QGuiApplication>
#include <QPalette>

namespace {

constexpr auto service = "org.freedesktop.portal.Desktop", path = "/org/freedesktop/portal/desktop",
               interface = "org.freedesktop.portal.Settings", space = "org.freedesktop.appearance",
               key = "color-scheme";
constexpr int patience = 200; // ms; the first picture waits for it

enum Preference { none, dark, light };

// Some desktops wrap the value twice.
std::optional<uint> numberIn(QVariant value) {
    while (value.userType() == qMetaTypeId<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
    bool isNumber = false;
    const uint number = value.toUInt(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

std::optional<uint> askDesktop() {
    auto question = QDBusMessage::createMethodCall(service, path, interface, "Read");
    question.setArguments({space, key});
    const QDBusMessage reply = QDBusConnection::sessionBus().call(question, QDBus::Block, patience);
    if (reply.type() != QDBusMessage::ReplyMessage || reply.arguments().isEmpty()) return std::nullopt;
    return numberIn(reply.arguments().first());
}

} // namespace

DesktopBrightness::DesktopBrightness(Ref &ref) : Notifier(ref, false) {}

void DesktopBrightness::started() {
    if (!QDBusConnection::sessionBus().isConnected()) return;
    setState(askDesktop() == dark);
    QDBusConnection::sessionBus().connect(service, path, interface, "SettingChanged", this,
                                          SLOT(changed(QString, QString, QDBusVariant)));
}

void DesktopBrightness::changed(const QString &changedSpace, const QString &changedKey, const QDBusVariant &value) {
    if (changedSpace == space && changedKey == key) setState(numberIn(value.variant()) == dark);
}

#include "moc_desktop_brightness.cpp"
