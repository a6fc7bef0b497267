#include "core/async/in_time.h"

namespace {

Task<> giveAfter(Task<> work, Answer<void> end) {
    co_await work.finish();
    end.give();
}

} // namespace

Task<bool> inTime(Task<> work, Task<> time) {
    const Answer<void> end;
    (void)giveAfter(work, end);
    (void)giveAfter(time, end);
    co_await end.task();
    co_return work.ready();
}
