#include "core/platform/connectivity.h"

#include "support/run_loop.h"

#include <QTcpServer>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

TEST(SystemConnectivity, ConnectsOnlyWhereSomebodyListens) {
    Scope scope;
    const auto connectivity = scope.read(platformConnectivityProvider);
    EXPECT_FALSE(connectivity->connections().isEmpty());
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    const quint16 port = server.serverPort();
    EXPECT_TRUE(resultOf(connectivity->canConnect("127.0.0.1", port, 5s)));
    server.close();
    EXPECT_FALSE(resultOf(connectivity->canConnect("127.0.0.1", port, 5s)));
    EXPECT_FALSE(resultOf(connectivity->canConnect("192.0.2.1", 53, 1ms))); // leads nowhere
}

TEST(SystemConnectivity, FindsTheNameOfThisMachineAndNoInventedOne) {
    Scope scope;
    const auto connectivity = scope.read(platformConnectivityProvider);
    EXPECT_TRUE(resultOf(connectivity->canResolve("localhost", 5s)));
    EXPECT_FALSE(resultOf(connectivity->canResolve("", 5s)));
}

} // namespace
