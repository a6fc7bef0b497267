#include "core/services/consent_listener.h"

#include "core/platform/local_peer.h"

#include <QTcpSocket>
#include <QUrlQuery>

namespace {

const QByteArray successPage = R"(<!DOCTYPE html>
<html>
<head><meta charset="utf-8"><title>Velquarin</title></head>
<body style="font-family: sans-serif; text-align: center; padding-top: 50px">
<h1>Sign in successful!</h1>
<p>You can close this window and return to Velquarin.</p>
<script>
window.opener = null;
window.open('', '_self');
window.close();
setTimeout(function () { window.close(); }, 1000);
</script>
</body>
</html>
)";

void reply(QTcpSocket *socket, const QByteArray &status, const QByteArray &type, const QByteArray &body) {
    socket->setParent(nullptr); // it may have to outlive the listener
    QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    socket->write("HTTP/1.1 " + status + "\r\nContent-Type: " + type + "; charset=utf-8\r\nContent-Length: " +
                  QByteArray::number(body.size()) + "\r\nConnection: close\r\n\r\n" + body);
    socket->disconnectFromHost();
}

} // namespace

ConsentListener::ConsentListener(const QString &state) : state(state) {
    if (!server.listen(QHostAddress::LocalHost)) throw std::runtime_error(server.errorString().toStdString());
    takeFromThisUser(server, this, [this](QTcpSocket *socket) {
        connect(socket, &QTcpSocket::readyRead, this, [this, socket] { receive(socket); });
        if (socket->bytesAvailable()) receive(socket);
    });
}

QString ConsentListener::address() const { return "http://127.0.0.1:" + QString::number(server.serverPort()); }

Task<> ConsentListener::endAfter(std::shared_ptr<Clock> clock, std::chrono::minutes time) {
    co_await clock->delay(time);
    end();
}

void ConsentListener::receive(QTcpSocket *socket) {
    constexpr qint64 longest = 32'768;
    const QByteArray request = socket->peek(longest);
    if (request.size() == longest) return socket->abort();
    if (!request.contains("\r\n\r\n")) return;
    socket->readAll(); // what is left unread would break the connection before the page is shown
    socket->disconnect(this);

    const QUrlQuery query(QUrl::fromEncoded(request.split(' ').value(1)));
    const auto said = [&query](const char *key) { return query.queryItemValue(key, QUrl::FullyDecoded); };
    const bool isOurs = request.startsWith("GET ") && said("state") == state;
    if (const QString code = said("code"); isOurs && !code.isEmpty()) {
        reply(socket, "200 OK", "text/html", successPage);
        answer.give(code);
    } else if (isOurs && query.hasQueryItem("error")) {
        reply(socket, "400 Bad Request", "text/plain", "Authentication failed.");
        answer.give({});
    } else {
        reply(socket, "404 Not Found", "text/plain", "There is nothing here.");
    }
}
