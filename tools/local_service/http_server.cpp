#include "local_service/http_server.h"

#include <QTcpSocket>
#include <QUrl>

namespace local_service {

namespace {

// Clients of a proxy name the whole address.
QByteArray withoutHost(const QByteArray &target) {
    if (!target.startsWith("http://")) return target;
    const auto path = target.indexOf('/', 7);
    return path < 0 ? "/" : target.mid(path);
}

void readHeadLine(Request &request, const QByteArray &line) {
    if (request.method.isEmpty()) {
        const auto words = line.split(' ');
        request.method = words.first();
        request.target = withoutHost(words.value(1));
        return;
    }
    const auto colon = line.indexOf(':');
    request.headers.append({line.left(colon), line.mid(colon + 1).trimmed()});
}

} // namespace

HttpServer::HttpServer(Taker take) : take(std::move(take)) {
    connect(this, &QTcpServer::newConnection, this, [this] {
        while (QTcpSocket *socket = nextPendingConnection()) {
            connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
            connect(socket, &QTcpSocket::readyRead, this, [this, socket, arriving = Arriving()]() mutable {
                while (receive(socket, arriving)) {
                }
            });
        }
    });
}

bool HttpServer::receive(QTcpSocket *socket, Arriving &arriving) {
    auto &[request, hasHead] = arriving;
    while (!hasHead && socket->canReadLine()) {
        const QByteArray line = socket->readLine().trimmed();
        if (!line.isEmpty())
            readHeadLine(request, line);
        else
            hasHead = !request.method.isEmpty();
    }
    if (!hasHead) return false;
    if (!request.header("Transfer-Encoding").isEmpty()) {
        socket->write("HTTP/1.1 411 Length Required\r\nContent-Length: 0\r\n\r\n");
        socket->disconnectFromHost();
        return false;
    }
    const qint64 size = request.header("Content-Length").toLongLong();
    if (socket->bytesAvailable() < size) return false;
    request.body = socket->read(size);
    take(std::exchange(arriving, {}).request, socket);
    return true;
}

} // namespace local_service
