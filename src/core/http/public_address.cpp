#include "core/http/public_address.h"

#include <QNetworkInterface>

namespace {

constexpr int widestNetwork = 8; // some tunnels claim half the internet

bool isReserved(const QHostAddress &address) {
    static const auto reserved = [] {
        QList<std::pair<QHostAddress, int>> networks;
        for (const char *network :
             {"0.0.0.0/8", "10.0.0.0/8", "100.64.0.0/10", "127.0.0.0/8", "169.254.0.0/16", "172.16.0.0/12",
              "192.168.0.0/16", "224.0.0.0/3", "::/96", "fc00::/7", "fe80::/10", "fec0::/10", "ff00::/8"})
            networks << QHostAddress::parseSubnet(network);
        return networks;
    }();
    return std::ranges::any_of(reserved, [&](const auto &network) { return address.isInSubnet(network); });
}

// With IPv6 they have addresses like those of any web site.
bool isNeighbour(const QHostAddress &address) {
    for (const auto &card : QNetworkInterface::allInterfaces())
        for (const auto &own : card.addressEntries())
            if (own.prefixLength() >= widestNetwork && address.isInSubnet(own.ip(), own.prefixLength())) return true;
    return false;
}

} // namespace

bool isPublicAddress(const QHostAddress &address) {
    bool isIpv4 = false; // also when it is written as an IPv6 one
    const quint32 ipv4 = address.toIPv4Address(&isIpv4);
    const QHostAddress plain = isIpv4 ? QHostAddress(ipv4) : address;
    return !plain.isNull() && !isReserved(plain) && !isNeighbour(plain);
}
