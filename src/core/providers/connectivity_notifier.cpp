#include "core/providers/connectivity_notifier.h"

#include "core/platform/installation.h"

using namespace std::chrono_literals;

ConnectivityNotifier::ConnectivityNotifier(Ref &ref)
    : Notifier(ref, ConnectionStatus::Checking),
      network(ref.read(platformConnectivityProvider)),
      clock(ref.read(clockProvider)) {}

void ConnectivityNotifier::started() {
    connect(network.get(), &Connectivity::changed, this, [this](const Connections &connections) {
        if (connections != latest) evaluate(connections);
    });
    connect(network.get(), &Connectivity::doubted, this, &ConnectivityNotifier::lookAgain);
    connect(network.get(), &Connectivity::proven, this, &ConnectivityNotifier::trustRequest);
    evaluate(network->connections());
}

void ConnectivityNotifier::evaluate(const Connections &connections) {
    latest = connections;
    isLooking = isProven = false;
    ++latestEvaluation;
    if (!hasNetwork(connections)) return setState(ConnectionStatus::Disconnected);
    setState(ConnectionStatus::Checking);
    (void)check(latestEvaluation);
}

void ConnectivityNotifier::lookAgain() {
    isProven = false;
    if (!isLooking && hasNetwork(latest)) (void)check(++latestEvaluation);
}

// Some networks keep from us what we look for, and not the web service.
void ConnectivityNotifier::trustRequest() {
    if (state() == ConnectionStatus::Connected || !hasNetwork(latest)) return;
    isProven = true;
    setState(ConnectionStatus::Connected);
}

Task<> ConnectivityNotifier::check(int evaluation) {
    while (mounted()) {
        isLooking = true;
        const bool isSeen = co_await reachesInternet();
        if (evaluation != latestEvaluation) co_return;
        isLooking = false;
        isProven &= !isSeen;
        const bool reached = isSeen || isProven;
        setState(reached ? ConnectionStatus::Connected : ConnectionStatus::Disconnected);
        co_await clock->delay(reached ? 60s : 10s);
        if (evaluation != latestEvaluation) co_return;
    }
}

Task<bool> ConnectivityNotifier::reachesInternet() {
    const Installation installation = scope.read(installationProvider);
    if (co_await network->canResolve(installation.probeHost, 5s)) co_return true;
    co_return co_await network->canConnect(installation.backupAddress, installation.backupPort, 5s);
}

bool isOffline(Ref &ref) { return ref.watch(connectivityProvider) == ConnectionStatus::Disconnected; }
