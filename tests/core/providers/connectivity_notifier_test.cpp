#include "core/providers/connectivity_notifier.h"

#include "support/fake_clock.h"
#include "support/fake_platform.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using enum ConnectionStatus;

namespace {

class ConnectivityNotifierTest : public testing::Test {
protected:
    Scope scope;
    FakePlatform machine{scope};
    FakeConnectivity &network = *machine.connectivity;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    QObject listener;
    QList<ConnectionStatus> heard;

    void SetUp() override { scope.provide(clockProvider, clock); }
    ConnectionStatus status() { return scope.read(connectivityProvider); }
    void listen() {
        scope.listen(connectivityProvider, &listener, [this](auto, auto is) { heard.append(is); });
    }
};

TEST_F(ConnectivityNotifierTest, TheBackupAddressDecidesWhenTheNameIsNotFound) {
    const struct {
        bool resolves, connects;
        ConnectionStatus status;
        QStringList asked;
    } cases[] = {
        {true, false, Connected, {"example.com"}},
        {false, true, Connected, {"example.com", "9.9.9.9:53"}},
        {false, false, Disconnected, {"example.com", "9.9.9.9:53"}},
    };
    for (const auto &[resolves, connects, expected, asked] : cases) {
        Scope scope;
        FakePlatform machine(scope);
        scope.provide(clockProvider, clock);
        machine.connectivity->resolves = resolves;
        machine.connectivity->connects = connects;
        EXPECT_EQ(scope.read(connectivityProvider), expected);
        EXPECT_EQ(scope.read(isOfflineProvider), expected == Disconnected);
        EXPECT_EQ(machine.connectivity->asked, asked);
    }
}

TEST_F(ConnectivityNotifierTest, ALostNetworkIsOfflineAtOnceAndANewOneIsCheckedOnce) {
    ASSERT_EQ(status(), Connected);
    listen();
    network.change({Connection::None});
    EXPECT_TRUE(scope.read(isOfflineProvider));
    network.asked.clear();
    network.change({Connection::None, Connection::Wifi});
    network.change({Connection::None, Connection::Wifi});
    EXPECT_EQ(heard, QList({Disconnected, Checking, Connected}));
    EXPECT_EQ(network.asked.size(), 1);
}

TEST_F(ConnectivityNotifierTest, AnAnswerToAnEarlierCheckNoLongerCounts) {
    network.slow = true;
    EXPECT_EQ(status(), Checking);
    EXPECT_FALSE(scope.read(isOfflineProvider));
    network.change({Connection::None});
    network.open[0].give(true);
    EXPECT_EQ(status(), Disconnected);
}

TEST_F(ConnectivityNotifierTest, ADeadNetworkIsTriedAgainWithoutPretendingToBeOnline) {
    network.resolves = network.connects = false;
    ASSERT_EQ(status(), Disconnected);
    listen();
    clock->advance(10s);
    clock->advance(10s);
    EXPECT_EQ(heard, QList<ConnectionStatus>());
    network.connects = true;
    clock->advance(10s);
    EXPECT_EQ(heard, QList({Connected}));
    network.connects = false;
    clock->advance(60s);
    EXPECT_EQ(heard, QList({Connected, Disconnected}));
}

TEST_F(ConnectivityNotifierTest, AFailedRequestIsLookedIntoAtOnce) {
    ASSERT_EQ(status(), Connected);
    listen();
    network.asked.clear();
    network.slow = true;
    for (int i = 0; i < 3; ++i) Q_EMIT network.doubted();
    EXPECT_EQ(network.asked.size(), 1) << "one look is enough for all that fail together";
    network.slow = network.connects = false;
    network.open[0].give(false);
    EXPECT_EQ(heard, QList({Disconnected}));
    network.connects = true;
    Q_EMIT network.doubted();
    EXPECT_EQ(heard, QList({Disconnected, Connected}));
}

TEST_F(ConnectivityNotifierTest, ARequestThatWasAnsweredCountsMoreThanALook) {
    network.resolves = network.connects = false;
    ASSERT_EQ(status(), Disconnected);
    listen();
    Q_EMIT network.proven();
    clock->advance(5min); // this network hides what is looked for
    EXPECT_EQ(heard, QList({Connected}));
    Q_EMIT network.doubted();
    EXPECT_EQ(heard, QList({Connected, Disconnected}));
    network.change({Connection::None});
    Q_EMIT network.proven(); // a late one
    EXPECT_EQ(status(), Disconnected);
}

TEST_F(ConnectivityNotifierTest, WithoutANetworkNothingIsTried) {
    network.attached = {Connection::None};
    ASSERT_EQ(status(), Disconnected);
    clock->advance(1h);
    Q_EMIT network.doubted();
    EXPECT_TRUE(network.asked.isEmpty());
}

} // namespace
