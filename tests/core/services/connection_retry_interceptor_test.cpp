#include "core/services/connection_retry_interceptor.h"

#include "local_service/local_service.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using local_service::Fault;

namespace {

class CountingNetwork : public FakeConnectivity {
public:
    Connections connections() const override {
        ++queries;
        return FakeConnectivity::connections();
    }
    mutable int queries = 0;
};

class ConnectionRetryTest : public testing::Test {
protected:
    ConnectionRetryTest() {
        service.start();
        http.add(std::make_unique<ConnectionRetryInterceptor>(http, connectivity, [this](const HttpRequest &) {
            ++repeats;
            return mayRepeat;
        }));
    }
    HttpRequest request(const QByteArray &method = "POST") const {
        return {.method = method, .url = QUrl(service.address() + "/wp-json/velquarin/v1/tours"), .body = "{}"};
    }
    static HttpFailure failureOf(const Task<HttpAnswer> &task) {
        try {
            resultOf(task);
        } catch (const HttpFailure &failure) {
            return failure;
        }
        throw std::logic_error("the request succeeded");
    }
    void comeBack(const Connections &connections = {Connection::None, Connection::Wifi}) {
        service.heal();
        service.fail("POST tours", {.status = 200, .body = "stored"});
        connectivity->change(connections);
    }

    local_service::LocalService service;
    bool areWaiting(int requests) const {
        return runUntil([&] { return connectivity->queries == requests; });
    }

    const std::shared_ptr<CountingNetwork> connectivity = std::make_shared<CountingNetwork>();
    HttpClient http;
    int repeats = 0;
    bool mayRepeat = true;
};

TEST_F(ConnectionRetryTest, GivesUpAfterThreeRepeatsWhileThereIsANetwork) {
    service.stop();
    EXPECT_EQ(failureOf(http.send(request())).kind, HttpFailure::Connection);
    EXPECT_EQ(repeats, 3);
}

TEST_F(ConnectionRetryTest, OneNetworkWakesAllThatWait) {
    connectivity->change({Connection::None});
    service.fail("*", {.delivery = Fault::Reset});
    const auto one = http.send(request()), other = http.send(request());
    ASSERT_TRUE(areWaiting(2));
    connectivity->change({});
    runPending();
    EXPECT_EQ(repeats, 0);

    comeBack();
    EXPECT_EQ(resultOf(one).json, Json("stored"));
    EXPECT_EQ(resultOf(other).json, Json("stored"));
    EXPECT_EQ(repeats, 2);
}

TEST_F(ConnectionRetryTest, ARepeatStillHasToBeWantedAfterTheWait) {
    connectivity->change({Connection::None});
    service.stop();
    const auto waiting = http.send(request());
    ASSERT_TRUE(areWaiting(1));
    mayRepeat = false;
    service.start();
    comeBack();
    EXPECT_EQ(failureOf(waiting).kind, HttpFailure::Connection);
    EXPECT_TRUE(service.requests().isEmpty());
}

TEST_F(ConnectionRetryTest, SomeFailuresAreNotRepeated) {
    const struct {
        const char *name;
        bool online;
        Fault fault;
        bool waitsOffline, once;
        HttpFailure::Kind kind;
    } cases[] = {
        {"status 500", true, {.status = 500}, true, false, HttpFailure::BadStatus},
        {"offline, does not wait", false, {.delivery = Fault::Reset}, false, false, HttpFailure::Connection},
        {"silence, does not wait", true, {.held = true}, false, false, HttpFailure::TimeOut},
        {"may have arrived", true, {.delivery = Fault::Reset}, true, true, HttpFailure::Connection},
        {"half an answer", true, {.delivery = Fault::Half}, true, true, HttpFailure::Connection},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(expected.name);
        connectivity->change({expected.online ? Connection::Ethernet : Connection::None});
        service.fail("POST tours", expected.fault);
        service.forgetRequests();
        auto sent = request();
        sent.waitsOffline = expected.waitsOffline;
        sent.mustNotArriveTwice = expected.once;
        if (expected.fault.held) sent.silence = 100ms;
        int doubts = 0;
        const QObject listening;
        QObject::connect(connectivity.get(), &Connectivity::doubted, &listening, [&doubts] { ++doubts; });
        EXPECT_EQ(failureOf(http.send(sent)).kind, expected.kind);
        EXPECT_EQ(doubts, expected.kind == HttpFailure::BadStatus ? 0 : 1);
        if (expected.once) EXPECT_EQ(service.requests().size(), 1);
    }
    EXPECT_EQ(repeats, 0);
}

TEST_F(ConnectionRetryTest, WhatMustNotArriveTwiceIsRepeatedWhenNothingArrived) {
    connectivity->change({Connection::None});
    service.stop();
    auto invitation = request();
    invitation.mustNotArriveTwice = true;
    const auto waiting = http.send(invitation);
    ASSERT_TRUE(areWaiting(1));
    service.start();
    comeBack();
    EXPECT_EQ(resultOf(waiting).json, Json("stored"));
}

TEST_F(ConnectionRetryTest, TheWaitEndsWithTheTimeOfTheRequest) {
    connectivity->change({Connection::None});
    service.stop();
    auto impatient = request();
    impatient.longest = 1s;
    EXPECT_EQ(failureOf(http.send(impatient)).kind, HttpFailure::Connection);
    EXPECT_EQ(repeats, 0);
}

TEST_F(ConnectionRetryTest, AStopEndsTheWait) {
    connectivity->change({Connection::None});
    service.stop();
    std::stop_source stop;
    auto stoppable = request();
    stoppable.stop = stop.get_token();
    const auto waiting = http.send(stoppable);
    ASSERT_TRUE(areWaiting(1));
    stop.request_stop();
    EXPECT_EQ(failureOf(waiting).kind, HttpFailure::Cancelled);
}

} // namespace
