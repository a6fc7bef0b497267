#include "core/platform/local_peer.h"

#include <QFile>
#include <QTcpServer>
#include <QTcpSocket>

#ifdef Q_OS_LINUX
#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// The other end of the connection is open and belongs to this user. Once it is closed, nobody knows whose it was.
bool isOurs(int state, uid_t user) { return state == TCP_ESTABLISHED && user == getuid(); }

// Asks the kernel for this one connection. Nothing when it doesn't answer.
std::optional<bool> isKnownAsOurs(quint16 from, quint16 to) {
    struct {
        nlmsghdr header{.nlmsg_len = sizeof(nlmsghdr) + sizeof(inet_diag_req_v2),
                        .nlmsg_type = SOCK_DIAG_BY_FAMILY,
                        .nlmsg_flags = NLM_F_REQUEST};
        inet_diag_req_v2 connection{.sdiag_family = AF_INET, .sdiag_protocol = IPPROTO_TCP, .idiag_states = ~0U};
    } question;
    inet_diag_sockid &ends = question.connection.id;
    ends.idiag_sport = htons(from);
    ends.idiag_dport = htons(to);
    ends.idiag_src[0] = ends.idiag_dst[0] = htonl(INADDR_LOOPBACK);
    ends.idiag_cookie[0] = ends.idiag_cookie[1] = INET_DIAG_NOCOOKIE;

    const int kernel = socket(AF_NETLINK, SOCK_DGRAM | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    if (kernel < 0) return std::nullopt;
    struct {
        nlmsghdr header;
        inet_diag_msg connection;
        char rest[1000];
    } answer;
    const bool isAnswered = send(kernel, &question, sizeof question, 0) == sizeof question &&
                            recv(kernel, &answer, sizeof answer, 0) > 0 &&
                            answer.header.nlmsg_type == SOCK_DIAG_BY_FAMILY;
    ::close(kernel);
    if (!isAnswered) return std::nullopt;
    return isOurs(answer.connection.idiag_state, answer.connection.idiag_uid);
}

QByteArray listed(quint16 port) { return "0100007F:" + QByteArray::number(port, 16).toUpper().rightJustified(4, '0'); }

// The kernel's list of all connections has for each: its address, ours, the state, two fields for each of the queues and
// timers, and its user.
bool isListedAsOurs(quint16 from, quint16 to) {
    for (const auto &[list, prefix] :
         {std::pair("/proc/net/tcp", ""), {"/proc/net/tcp6", "0000000000000000FFFF0000"}}) {
        QFile file(list);
        if (!file.open(QIODevice::ReadOnly)) continue;
        const QByteArray lines = file.readAll(),
                         wanted = " " + (prefix + listed(from)) + " " + prefix + listed(to) + " ";
        const auto place = lines.indexOf(wanted);
        if (place < 0) continue;
        const QList<QByteArray> rest = lines.mid(place + wanted.size(), 100).simplified().split(' ');
        return isOurs(rest[0].toInt(nullptr, 16), rest.value(4).toUInt());
    }
    return false;
}

} // namespace

// The list takes milliseconds. With connection after connection another user could keep the program busy reading it.
bool isFromThisUser(const QTcpSocket &connection) {
    static bool isAnswered = false;
    const auto known = isKnownAsOurs(connection.peerPort(), connection.localPort());
    isAnswered |= known.has_value();
    return isAnswered ? known.value_or(false) : isListedAsOurs(connection.peerPort(), connection.localPort());
}
#else
bool isFromThisUser(const QTcpSocket &) { return true; }
#endif

// Queued: Qt accepts one after the other while each is taken at once, so somebody who goes on connecting would keep the
// event loop from everything else.
void takeFromThisUser(QTcpServer &server, QObject *context, std::function<void(QTcpSocket *connection)> take) {
    const auto takeAll = [&server, take = std::move(take)] {
        while (QTcpSocket *connection = server.nextPendingConnection())
            isFromThisUser(*connection) ? take(connection) : delete connection;
    };
    QObject::connect(&server, &QTcpServer::newConnection, context, takeAll, Qt::QueuedConnection);
}
