#include "core/async/in_time.h"

namespace {

Task<> giveAfter(const QObject &, Task<> work, Answer<void> end) {
    co_await work.finish();
    end.give();
}

} // namespace

Task<bool> inTime(const QObject &owner, Task<> work, Task<> time) {
    const Answer<void> end;
    (void)giveAfter(owner, work, end);
    (void)giveAfter(owner, time, end);
    co_await end.task();
    co_return work.ready();
}
