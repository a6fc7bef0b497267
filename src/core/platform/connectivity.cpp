#include "core/platform/connectivity.h"

#include <QHostInfo>
#include <QNetworkInformation>
#include <QTcpSocket>
#include <QTimer>

bool hasNetwork(const Connections &connections) {
    return std::any_of(connections.begin(), connections.end(),
                       [](Connection each) { return each != Connection::None; });
}

namespace {

Connection connectionOf(QNetworkInformation::TransportMedium medium) {
    switch (medium) {
    case QNetworkInformation::TransportMedium::Ethernet:
        return Connection::Ethernet;
    case QNetworkInformation::TransportMedium::WiFi:
        return Connection::Wifi;
    case QNetworkInformation::TransportMedium::Cellular:
        return Connection::Mobile;
    default:
        return Connection::Other;
    }
}

// QHostInfo answers from memory for a minute. It tells names apart by their case, which name servers don't.
QString spelledAnew(const QString &hostName) {
    static int times = 0;
    ++times;
    QString name = hostName.toLower();
    for (qsizetype i = 0; i < name.size(); ++i)
        if ((times >> (i % 12)) & 1) name[i] = name[i].toUpper();
    return name;
}

class SystemConnectivity final : public Connectivity {
public:
    SystemConnectivity() {
        QNetworkInformation::loadBackendByFeatures(QNetworkInformation::Feature::Reachability);
        network = QNetworkInformation::instance();
        if (!network) return;
        const auto announce = [this] { Q_EMIT changed(connections()); };
        connect(network, &QNetworkInformation::reachabilityChanged, this, announce);
        connect(network, &QNetworkInformation::transportMediumChanged, this, announce);
    }

    // Where nobody can tell, a network is taken to be there: the check of the internet behind it decides.
    Connections connections() const override {
        if (!network) return {Connection::Other};
        if (network->reachability() == QNetworkInformation::Reachability::Disconnected) return {Connection::None};
        return {connectionOf(network->transportMedium())};
    }

    Task<bool> canResolve(QString hostName, std::chrono::milliseconds limit) override {
        const Answer<bool> answer;
        QHostInfo::lookupHost(spelledAnew(hostName), this,
                              [answer](const QHostInfo &found) { answer.give(!found.addresses().isEmpty()); });
        QTimer::singleShot(limit, this, [answer] { answer.give(false); });
        return answer.task();
    }

    Task<bool> canConnect(QString address, quint16 port, std::chrono::milliseconds limit) override {
        const Answer<bool> answer;
        auto *socket = new QTcpSocket(this);
        const auto finish = [answer, socket](bool connected) {
            socket->deleteLater();
            answer.give(connected);
        };
        connect(socket, &QTcpSocket::connected, socket, [finish] { finish(true); });
        connect(socket, &QTcpSocket::errorOccurred, socket, [finish] { finish(false); });
        QTimer::singleShot(limit, socket, [finish] { finish(false); });
        socket->connectToHost(address, port);
        return answer.task();
    }

private:
    QNetworkInformation *network = nullptr;
};

} // namespace

std::shared_ptr<Connectivity> systemConnectivity(Ref &) { return std::make_shared<SystemConnectivity>(); }

#include "moc_connectivity.cpp"
