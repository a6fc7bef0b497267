#include "support/fake_clock.h"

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
