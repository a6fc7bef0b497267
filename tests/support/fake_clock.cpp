#include "support/fake_clock.h"

#include "support/run_loop.h"

using namespace std::chrono_literals;

namespace {

qint64 microseconds(std::chrono::milliseconds time) { return std::chrono::microseconds(time).count(); }

} // namespace

Task<> FakeClock::delay(std::chrono::milliseconds time) {
    const Answer<void> answer;
    delays.emplace(moment.microseconds() + microseconds(time), answer);
    return answer.task();
}

void FakeClock::advance(std::chrono::milliseconds time) {
    const qint64 end = moment.microseconds() + microseconds(time);
    while (!delays.empty() && delays.begin()->first <= end) {
        const auto next = delays.extract(delays.begin());
        moment = DateTime::fromMicroseconds(std::max(next.key(), moment.microseconds()), moment.isUtc());
        next.mapped().give();
    }
    moment = DateTime::fromMicroseconds(end, moment.isUtc());
}

bool FakeClock::skipPausesUntil(const std::function<bool()> &condition) {
    return runUntil([&] {
        const bool isPause = !delays.empty() && delays.begin()->first <= moment.microseconds() + microseconds(1s);
        if (isPause) advance(1s);
        return condition();
    });
}
