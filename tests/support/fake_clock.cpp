#include "support/fake_clock.h"

#include "support/run_loop.h"

using namespace std::chrono_literals;

Task<> FakeClock::delay(std::chrono::milliseconds time) {
    const Answer<void> answer;
    delays.emplace(moment + time, answer);
    return answer.task();
}

void FakeClock::advance(std::chrono::milliseconds time) {
    const Instant end = moment + time;
    while (!delays.empty() && delays.begin()->first <= end) {
        const auto next = delays.extract(delays.begin());
        moment = std::max(next.key(), moment);
        next.mapped().give();
    }
    moment = end;
}

bool FakeClock::skipPausesUntil(const std::function<bool()> &condition) {
    return runUntil([&] {
        const bool isPause = !delays.empty() && delays.begin()->first <= moment + 1s;
        if (isPause) advance(1s);
        return condition();
    });
}
