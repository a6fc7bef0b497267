#include "core/async/serial_queue.h"

#include "support/fake_clock.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

using namespace std::chrono_literals;

struct SerialQueueTest : testing::Test {
    FakeClock clock;
    QStringList steps;
    std::unique_ptr<SerialQueue> queue = std::make_unique<SerialQueue>();

    Task<QString> step(QString name) {
        steps << "begin " + name;
        co_await clock.delay(10ms);
        steps << "end " + name;
        if (name == "bad") throw std::runtime_error("disk full");
        co_return name;
    }
    Task<QString> run(const QString &key, const QString &name) {
        return queue->run(key, [this, name] { return step(name); });
    }
};

} // namespace

TEST_F(SerialQueueTest, RunsWorkOfOneKeyInTurnAndOthersBeside) {
    const auto first = run("a", "1"), second = run("a", "2");
    const auto other = run("b", "3");
    EXPECT_EQ(steps, QStringList({"begin 1", "begin 3"}));
    clock.advance(10ms);
    EXPECT_EQ(steps.mid(2), QStringList({"end 1", "begin 2", "end 3"}));
    EXPECT_EQ(first.result(), "1");
    EXPECT_FALSE(second.ready());
    const auto idle = queue->idle();
    clock.advance(9ms);
    EXPECT_FALSE(idle.ready());
    clock.advance(1ms);
    EXPECT_TRUE(idle.ready());
    EXPECT_TRUE(queue->idle().ready());
}

TEST_F(SerialQueueTest, GoesOnAfterAFailure) {
    const auto bad = run("a", "bad"), good = run("a", "good");
    const auto atOnce = queue->run("a", []() -> Task<> { throw std::runtime_error("no task at all"); });
    const auto last = run("a", "last");
    clock.advance(30ms);
    EXPECT_THROW((void)bad.result(), std::runtime_error);
    EXPECT_EQ(good.result(), "good");
    EXPECT_THROW(atOnce.result(), std::runtime_error);
    EXPECT_EQ(last.result(), "last");
}

TEST_F(SerialQueueTest, WorkThatRunsMayQueueMore) {
    (void)queue->run("a", [this] {
        (void)run("a", "inner");
        return step("outer");
    });
    clock.advance(20ms);
    EXPECT_EQ(steps, QStringList({"begin outer", "end outer", "begin inner", "end inner"}));
}

TEST_F(SerialQueueTest, WhatHasBegunOutlivesTheQueue) {
    const auto begun = run("a", "1"), waiting = run("a", "2");
    queue.reset();
    clock.advance(1s);
    EXPECT_EQ(steps, QStringList({"begin 1", "end 1"}));
    EXPECT_THROW(resultOf(waiting), Abandoned);
}
