#include "core/async/task.h"

#include "support/fake_clock.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

using namespace std::chrono_literals;

struct TaskTest : testing::Test {
    FakeClock clock;
    QStringList seen;

    Task<> note(QString text, Task<QString> answer) { seen << text + " " + co_await answer; }
    Task<> failing() {
        co_await clock.delay(1ms);
        throw std::runtime_error("disk full");
    }
};

class Worker : public QObject {
public:
    Worker(Clock &clock, QStringList &seen) : clock(clock), seen(seen) {}
    Task<QString> fetch() {
        const auto unwound = qScopeGuard([&seen = seen] { seen << "unwound"; });
        co_await clock.delay(10ms);
        seen << "fetched";
        co_return "token";
    }
    Task<> endMeanwhile() {
        co_await clock.delay(1ms);
        Lifetime::of(this)->end();
        seen << "still running";
        co_await clock.delay(1ms);
        seen << "never";
    }
    Task<> ask(Worker *other) {
        try {
            co_await other->fetch();
        } catch (const Abandoned &) {
            seen << "abandoned";
        }
    }

private:
    Clock &clock;
    QStringList &seen;
};

class Shared : public std::enable_shared_from_this<Shared> {
public:
    explicit Shared(Clock &clock) : clock(clock) {}
    Task<QString> work() {
        co_await clock.delay(1ms);
        co_return name;
    }

private:
    Clock &clock;
    QString name = "still there";
};

} // namespace

TEST_F(TaskTest, RunsAtOnceAndAnswersAllWhoWaitInTurn) {
    Worker worker(clock, seen);
    const Task<QString> task = worker.fetch();
    for (const char *who : {"a", "b", "c"}) (void)note(who, task);
    EXPECT_FALSE(task.ready());
    clock.advance(10ms);
    EXPECT_EQ(seen, QStringList({"fetched", "unwound", "a token", "b token", "c token"}));
    (void)note("late", task);
    EXPECT_EQ(seen.last(), "late token");
}

TEST_F(TaskTest, EndsWithItsObjectAndTellsThoseWhoWait) {
    Worker caller(clock, seen);
    auto worker = std::make_unique<Worker>(clock, seen);
    (void)caller.ask(worker.get());
    worker.reset();
    EXPECT_EQ(seen, QStringList({"unwound"}));
    runPending();
    EXPECT_EQ(seen, QStringList({"unwound", "abandoned"}));
    clock.advance(1s);
    EXPECT_EQ(seen.size(), 2);
}

TEST_F(TaskTest, EndsAtTheNextWaitWhenItsObjectEndsMeanwhile) {
    Worker worker(clock, seen);
    (void)worker.endMeanwhile();
    clock.advance(1s);
    EXPECT_EQ(seen, QStringList({"still running"}));
}

TEST_F(TaskTest, KeepsSharedObjectsAlive) {
    const auto task = std::make_shared<Shared>(clock)->work();
    clock.advance(1ms);
    EXPECT_EQ(task.result(), "still there");
}

TEST_F(TaskTest, HandsFailuresToWhoeverAwaitsAndLogsTheOthers) {
    const auto task = failing();
    EXPECT_THROW((void)task.result(), std::logic_error);
    clock.advance(1ms);
    EXPECT_THROW((void)task.result(), std::runtime_error);

    testing::internal::CaptureStderr();
    (void)failing();
    clock.advance(1ms);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("disk full"), std::string::npos);
}

TEST_F(TaskTest, WaitsForAllAndThrowsTheFirstFailure) {
    Answer<int> one, two;
    const auto both = allOf(QList{one.task(), two.task()});
    two.give(2);
    one.give(1);
    EXPECT_EQ(both.result(), QList({1, 2}));

    Answer<void> slow;
    const auto mixed = allOf(QList{failing(), slow.task()});
    clock.advance(1ms);
    EXPECT_FALSE(mixed.ready());
    slow.give();
    EXPECT_THROW(mixed.result(), std::runtime_error);
}

TEST_F(TaskTest, IsAbandonedWhenNobodyCanAnswerAnyMore) {
    auto answer = std::make_optional<Answer<std::unique_ptr<int>>>();
    const auto task = answer->task();
    answer.reset();
    EXPECT_THROW(resultOf(task), Abandoned);
}

TEST_F(TaskTest, OnlyTheFirstAnswerCounts) {
    const Answer<QString> answer;
    const auto task = answer.task();
    answer.give("yes");
    answer.give("no");
    answer.fail(std::make_exception_ptr(std::runtime_error("late")));
    EXPECT_EQ(task.result(), "yes");
}
