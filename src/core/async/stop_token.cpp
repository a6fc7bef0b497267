#include "core/async/stop_token.h"

namespace {

Task<> endAfter(Task<> work, Answer<void> end) {
    try {
        co_await work;
        end.give();
    } catch (...) {
        end.fail(std::current_exception());
    }
}

} // namespace

Task<bool> unlessStopped(Task<> work, std::stop_token stop) {
    const Answer<void> end;
    const std::stop_callback stopped(stop, [end] { end.give(); });
    (void)endAfter(work, end);
    co_await end.task();
    co_return !stop.stop_requested();
}

// The clock holds those who wait for it; if they held the clock, too, neither would ever go.
Task<bool> pause(std::shared_ptr<Clock> clock, std::chrono::milliseconds time, std::stop_token stop) {
    return unlessStopped(clock->delay(time), stop);
}
