#include "core/async/stop_token.h"

#include "support/fake_clock.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(Clock, TellsTheTimeAndWaits) {
    Clock clock;
    const Instant before = Instant::now();
    resultOf(clock.delay(0ms));
    EXPECT_GE(clock.instant(), before);
    EXPECT_FALSE(clock.now().toIso().endsWith('Z'));
    const auto month = clock.delay(30 * 24h); // more than a timer can hold
    runPending();
    EXPECT_FALSE(month.ready());
}

TEST(FakeClock, EndsDelaysInTheirOrder) {
    FakeClock clock;
    const Instant start = clock.instant();
    QList<std::chrono::microseconds> ends;
    const auto wait = [](FakeClock *clock, Instant start, QList<std::chrono::microseconds> *ends,
                         std::chrono::milliseconds time) -> Task<> {
        co_await clock->delay(time);
        ends->append(clock->instant() - start);
        co_await clock->delay(time);
        ends->append(clock->instant() - start);
    };
    (void)wait(&clock, start, &ends, 50ms);
    (void)wait(&clock, start, &ends, 20ms);
    clock.advance(90ms);
    EXPECT_EQ(ends, QList<std::chrono::microseconds>({20ms, 40ms, 50ms}));
    EXPECT_EQ(clock.instant() - start, 90ms);
}

TEST(StopToken, StopsThePauseOfItsOwnRunOnly) {
    const auto clock = std::make_shared<FakeClock>();
    std::stop_source one, two;
    const auto first = pause(clock, 10ms, one.get_token()), second = pause(clock, 10ms, two.get_token());
    one.request_stop();
    EXPECT_FALSE(first.result());
    EXPECT_FALSE(second.ready());
    clock->advance(10ms);
    EXPECT_TRUE(second.result());
    EXPECT_FALSE(pause(clock, 10ms, one.get_token()).result());
}
