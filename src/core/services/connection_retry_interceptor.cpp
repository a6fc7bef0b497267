#include "core/services/connection_retry_interceptor.h"

#include "core/log/debug_print.h"

#include <QTimer>

namespace {

constexpr int mostRepeats = 3;
const QString repeatCount = "retry_count";

} // namespace

ConnectionRetryInterceptor::ConnectionRetryInterceptor(HttpClient &client, std::shared_ptr<Connectivity> connectivity,
                                                       Condition mayRepeat)
    : client(client), connectivity(std::move(connectivity)), mayRepeat(std::move(mayRepeat)) {}

bool ConnectionRetryInterceptor::isWorthRepeating(const HttpFailure &failure) const {
    const auto &request = failure.request;
    if (request.extras.value(repeatCount).toInt() >= mostRepeats || request.deadline.hasExpired()) return false;
    if (request.mustNotArriveTwice && failure.mayHaveArrived) return false;
    return request.waitsOffline || (failure.kind != HttpFailure::TimeOut && hasNetwork(connectivity->connections()));
}

Task<HttpAnswer> ConnectionRetryInterceptor::onError(HttpFailure failure) {
    if (failure.kind != HttpFailure::Connection && failure.kind != HttpFailure::TimeOut) throw failure;
    Q_EMIT connectivity->doubted();
    if (!isWorthRepeating(failure)) throw failure;
    debugPrint("[ConnectionRetryInterceptor] Connection lost. Waiting for connection to restore...");
    co_await waitForConnection(failure.request);
    if (failure.request.deadline.hasExpired() || (mayRepeat && !mayRepeat(failure.request))) throw failure;
    debugPrint("[ConnectionRetryInterceptor] Connection restored. Retrying request...");

    HttpRequest again = failure.request;
    again.extras[repeatCount] = again.extras.value(repeatCount).toInt() + 1;
    co_return co_await client.send(std::move(again));
}

Task<> ConnectionRetryInterceptor::waitForConnection(HttpRequest request) {
    const Answer<void> restored;
    const QObject listening;
    connect(connectivity.get(), &Connectivity::changed, &listening, [restored](const Connections &connections) {
        if (hasNetwork(connections)) restored.give();
    });
    const std::stop_callback stopping(request.stop, [restored] {
        QMetaObject::invokeMethod(qApp, [restored] { restored.give(); }, Qt::QueuedConnection);
    });
    QTimer::singleShot(request.deadline.remainingTime(), Qt::PreciseTimer, &listening, [restored] { restored.give(); });
    if (hasNetwork(connectivity->connections())) co_return;
    co_await restored.task();
}
