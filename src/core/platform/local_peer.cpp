#include "core/platform/local_peer.h"

#include <QFile>
#include <QTcpServer>
#include <QTcpSocket>

#ifdef Q_OS_LINUX
#include <unistd.h>

namespace {

QByteArray listed(quint16 port) { return "0100007F:" + QByteArray::number(port, 16).toUpper().rightJustified(4, '0'); }

} // namespace

// The kernel lists the other end as well: its address, ours, the state, two fields for each of the queues and timers, and
// its user, who is told only while the connection is open (01).
bool isFromThisUser(const QTcpSocket &connection) {
    const QByteArray other = listed(connection.peerPort()), own = listed(connection.localPort());
    for (const auto &[list, prefix] :
         {std::pair("/proc/net/tcp", ""), {"/proc/net/tcp6", "0000000000000000FFFF0000"}}) {
        QFile file(list);
        if (!file.open(QIODevice::ReadOnly)) continue;
        const QByteArray lines = file.readAll(), wanted = " " + (prefix + other) + " " + prefix + own + " 01 ";
        const auto place = lines.indexOf(wanted);
        if (place < 0) continue;
        const QByteArray rest = lines.mid(place + wanted.size(), 100).simplified();
        return rest.split(' ').value(3).toUInt() == getuid();
    }
    return false;
}
#else
bool isFromThisUser(const QTcpSocket &) { return true; }
#endif

QTcpSocket *nextFromThisUser(QTcpServer &server) {
    while (QTcpSocket *connection = server.nextPendingConnection()) {
        if (isFromThisUser(*connection)) return connection;
        delete connection;
    }
    return nullptr;
}
