#pragma once
// A web site on this machine that says exactly what a test wants:
//     site.answers["/slow"] = {.body = "<p>half a page", .endless = true};
//     visit(site.address("/slow"));
#include <QHash>
#include <QTcpServer>
#include <QTcpSocket>

class PageServer : public QTcpServer {
public:
    struct Answer {
        QByteArray body;
        QByteArray type = "text/html; charset=utf-8";
        QByteArray status = "200 OK";
        QByteArray headers = {}; // further ones, each with its "\r\n"
        bool endless = false;    // more is announced, and never comes
    };
    QHash<QString, Answer> answers; // by path; others are not found
    std::function<Answer(const QString &path)> answerTo = [this](const QString &path) {
        return answers.value(path, {"<h1>Not found</h1>", "text/html", "404 Not Found"});
    };
    QStringList requests;    // paths in turn
    QList<QByteArray> heads; // what came with them

    PageServer() {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this] {
            QTcpSocket *socket = nextPendingConnection();
            connect(socket, &QTcpSocket::readyRead, this, [this, socket] { answer(socket); });
            connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
        });
    }
    QString address(const QString &path) const { return QString("http://127.0.0.1:%1%2").arg(serverPort()).arg(path); }

private:
    void answer(QTcpSocket *socket) {
        const QByteArray head = socket->readAll();
        const QString path = QString::fromUtf8(head).section(' ', 1, 1);
        requests.append(path);
        heads.append(head);
        const Answer answer = answerTo(path);
        socket->write("HTTP/1.1 " + answer.status + "\r\nConnection: close\r\nContent-Type: " + answer.type + "\r\n" +
                      answer.headers + "Content-Length: " +
                      QByteArray::number(answer.body.size() + (answer.endless ? 1000 : 0)) + "\r\n\r\n" + answer.body);
        if (!answer.endless) socket->disconnectFromHost();
    }
};
