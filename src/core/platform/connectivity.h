#pragma once
// What the machine knows of its network, and two ways to find out whether the internet is behind it.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <chrono>

enum class Connection { None, Ethernet, Wifi, Mobile, Other };
using Connections = QList<Connection>;
bool hasNetwork(const Connections &connections); // any that is not None

class Connectivity : public QObject {
    Q_OBJECT
public:
    virtual Connections connections() const = 0;
    // Both answer false on any failure and when the time is over.
    virtual Task<bool> canResolve(QString hostName, std::chrono::milliseconds limit) = 0;
    virtual Task<bool> canConnect(QString address, quint16 port, std::chrono::milliseconds limit) = 0;

Q_SIGNALS:
    void changed(const Connections &connections);
    // Said by whoever sends requests: one has failed for the connection, or was answered as it should be.
    void doubted();
    void proven();
};

std::shared_ptr<Connectivity> systemConnectivity(Ref &ref);
inline constexpr Service<Connectivity> platformConnectivityProvider{&systemConnectivity};
