#include "core/platform/session_bus.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDeadlineTimer>

Task<QVariantList> callSessionBus(BusMethod method, const QVariantList &arguments, std::chrono::milliseconds patience) {
    const Answer<QVariantList> answer;
    const auto bus = QDBusConnection::sessionBus();
    if (!bus.isConnected()) { // its calls would never end
        answer.fail(std::make_exception_ptr(PlatformError(QString("%1: there is no desktop").arg(method.name))));
        return answer.task();
    }
    auto message = QDBusMessage::createMethodCall(method.service, method.path, method.interface, method.name);
    message.setArguments(arguments);
    auto *call = new QDBusPendingCallWatcher(bus.asyncCall(message, int(patience.count())));
    const auto finish = [answer, call, name = method.name, late = QDeadlineTimer(patience / 2)] {
        call->deleteLater();
        const QDBusMessage reply = call->reply();
        if (reply.type() == QDBusMessage::ReplyMessage) return answer.give(reply.arguments());
        const QString problem = QString("%1: %2").arg(name, reply.errorMessage());
        // The bus says so, too, of one that has gone, but at once.
        const bool isSilent = QDBusError(reply).type() == QDBusError::NoReply && late.hasExpired();
        answer.fail(isSilent ? std::make_exception_ptr(NoAnswer(problem))
                             : std::make_exception_ptr(PlatformError(problem)));
    };
    QObject::connect(call, &QDBusPendingCallWatcher::finished, call, finish);
    return answer.task();
}
