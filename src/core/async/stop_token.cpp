#include "core/async/stop_token.h"

namespace {

Task<> endAfter(Task<> delay, Answer<void> end) {
    try {
        co_await delay;
        end.give();
    } catch (...) {
        end.fail(std::current_exception());
    }
}

} // namespace

Task<bool> pause(std::shared_ptr<Clock> clock, std::chrono::milliseconds time, std::stop_token stop) {
    const Answer<void> end;
    const std::stop_callback stopped(stop, [end] { end.give(); });
    (void)endAfter(clock->delay(time), end);
    co_await end.task();
    co_return !stop.stop_requested();
}
