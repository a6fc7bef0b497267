#include "core/platform/local_peer.h"

#include "support/run_loop.h"

#include <QProcess>
#include <QTcpServer>
#include <QTcpSocket>

#include <gtest/gtest.h>

#include <unistd.h>

namespace {

constexpr uid_t nobody = 65534;

class LocalPeerTest : public testing::Test {
protected:
    LocalPeerTest() { server.listen(QHostAddress::LocalHost); }
    bool isTaken() { // the connection that is coming
        if (!runUntil([this] { return server.hasPendingConnections(); })) throw std::runtime_error("nobody came");
        const std::unique_ptr<QTcpSocket> connection(server.nextPendingConnection());
        return isFromThisUser(*connection);
    }
    QTcpServer server;
};

} // namespace

TEST_F(LocalPeerTest, OwnProgramsAreKnown) {
    QTcpSocket plain;
    plain.connectToHost(QHostAddress(QHostAddress::LocalHost), server.serverPort());
    EXPECT_TRUE(isTaken());
    QTcpSocket mapped;
    mapped.connectToHost(QHostAddress("::ffff:127.0.0.1"), server.serverPort());
    EXPECT_TRUE(isTaken());
}

TEST_F(LocalPeerTest, OtherUsersAreToldApart) {
    if (getuid() != 0) GTEST_SKIP() << "only root can play another user";
    const QByteArray there = "/dev/tcp/127.0.0.1/" + QByteArray::number(server.serverPort());
    // The second one has hung up before anybody looks, which hides its user.
    for (const QByteArray &script : {"exec 3<>" + there + "; echo >&3; sleep 60", "exec 3<>" + there + "; echo >&3"}) {
        QProcess other;
        other.setChildProcessModifier([] {
            if (setuid(nobody) != 0) _exit(1);
        });
        other.start("bash", {"-c", script});
        if (!script.endsWith("60")) ASSERT_TRUE(other.waitForFinished());
        EXPECT_FALSE(isTaken()) << script.toStdString();
        other.kill();
        other.waitForFinished();
    }
}

TEST_F(LocalPeerTest, WhoeverGoesOnConnectingStopsNothingElse) {
    server.setMaxPendingConnections(5);
    std::array<QTcpSocket, 40> insistent;
    for (QTcpSocket &socket : insistent) {
        socket.connectToHost(QHostAddress(QHostAddress::LocalHost), server.serverPort());
        ASSERT_TRUE(socket.waitForConnected());
    }
    size_t taken = 0, takenBefore = 0; // anything else had its turn
    takeFromThisUser(server, &server, [&](QTcpSocket *connection) {
        delete connection;
        if (++taken == 1)
            QMetaObject::invokeMethod(
                &server, [&] { takenBefore = taken; }, Qt::QueuedConnection);
    });
    EXPECT_TRUE(runUntil([&] { return taken == insistent.size() && takenBefore > 0; }));
    EXPECT_LE(takenBefore, 5);
}
