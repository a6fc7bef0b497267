#pragma once
#include "core/async/clock.h"
#include "core/platform/connectivity.h"

enum class ConnectionStatus { Checking, Connected, Disconnected };

// Tells whether the internet can be reached. An attached network doesn't prove that, so each is put to the test: when
// it comes, when a request has failed for the connection, and else again and again.
class ConnectivityNotifier : public Notifier<ConnectionStatus> {
public:
    explicit ConnectivityNotifier(Ref &ref);
    void started() override;

private:
    void evaluate(const Connections &connections);
    void lookAgain();
    void trustRequest();
    Task<> check(int evaluation);
    Task<bool> reachesInternet();

    const std::shared_ptr<Connectivity> network;
    const std::shared_ptr<Clock> clock;
    Connections latest;
    int latestEvaluation = 0; // answers to earlier ones no longer count
    bool isLooking = false;
    bool isProven = false; // by a request, against what a look has told
};

inline constexpr NotifierProvider<ConnectivityNotifier> connectivityProvider;

bool isOffline(Ref &ref);
inline constexpr Derived<bool> isOfflineProvider{&isOffline}; // while it is being checked it counts as online
