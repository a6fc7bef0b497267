#include "core/platform/session_bus.h"

#include "core/platform/platform_error.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>

Task<QVariantList> callSessionBus(BusMethod method, const QVariantList &arguments) {
    constexpr int patience = 5000; // ms; the user waits for what comes of it
    const Answer<QVariantList> answer;
    const auto bus = QDBusConnection::sessionBus();
    if (!bus.isConnected()) { // its calls would never end
        answer.fail(std::make_exception_ptr(PlatformError(QString("%1: there is no desktop").arg(method.name))));
        return answer.task();
    }
    auto message = QDBusMessage::createMethodCall(method.service, method.path, method.interface, method.name);
    message.setArguments(arguments);
    auto *call = new QDBusPendingCallWatcher(bus.asyncCall(message, patience));
    const auto finish = [answer, call, name = method.name] {
        call->deleteLater();
        const QDBusMessage reply = call->reply();
        if (reply.type() == QDBusMessage::ReplyMessage) return answer.give(reply.arguments());
        answer.fail(std::make_exception_ptr(PlatformError(QString("%1: %2").arg(name, reply.errorMessage()))));
    };
    QObject::connect(call, &QDBusPendingCallWatcher::finished, call, finish);
    return answer.task();
}
