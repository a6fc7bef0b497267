#include "local_service/http_server.h"

#include "support/run_loop.h"

#include <QTcpSocket>
#include <gtest/gtest.h>

namespace {

class HttpServerTest : public testing::Test {
protected:
    HttpServerTest() {
        server.listen(QHostAddress::LocalHost);
        client.connectToHost(QHostAddress::LocalHost, server.serverPort());
        client.waitForConnected();
    }
    QList<local_service::Request> arrived;
    local_service::HttpServer server{[this](const local_service::Request &request, QTcpSocket *socket) {
        arrived << request;
        socket->write("HTTP/1.1 204 Done\r\n\r\n");
    }};
    QTcpSocket client;
};

TEST_F(HttpServerTest, ReadsRequestsHoweverTheyAreCut) {
    const QByteArray requests = "POST /tours?a=%2F HTTP/1.1\r\nHost: here\r\ncontent-length: 9\r\n\r\none\r\n\r\ntw"
                                "GET http://site.example/a HTTP/1.1\r\nHost: site.example\r\nX-Time: 12:30\r\n\r\n"
                                "GET http://site.example HTTP/1.1\r\n\r\n";
    for (const qsizetype piece : {qsizetype(1), qsizetype(7), requests.size()}) {
        SCOPED_TRACE(piece);
        arrived.clear();
        for (qsizetype at = 0; at < requests.size(); at += piece) {
            client.write(requests.mid(at, piece));
            client.flush();
            QCoreApplication::processEvents();
        }
        ASSERT_TRUE(runUntil([&] { return arrived.size() == 3; }));
        EXPECT_EQ(arrived[0].method, "POST");
        EXPECT_EQ(arrived[0].target, "/tours?a=%2F");
        EXPECT_EQ(arrived[0].header("Content-Length"), "9");
        EXPECT_EQ(arrived[0].body, "one\r\n\r\ntw");
        EXPECT_EQ(arrived[1].target, "/a");
        EXPECT_EQ(arrived[1].header("x-time"), "12:30");
        EXPECT_EQ(arrived[1].body, "");
        EXPECT_EQ(arrived[2].target, "/");
    }
}

TEST_F(HttpServerTest, RefusesABodyOfUnknownLength) {
    client.write("POST / HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n3\r\none\r\n0\r\n\r\n");
    ASSERT_TRUE(runUntil([&] { return client.state() == QTcpSocket::UnconnectedState; }));
    EXPECT_TRUE(client.readAll().startsWith("HTTP/1.1 411 "));
    EXPECT_TRUE(arrived.isEmpty());
}

} // namespace
