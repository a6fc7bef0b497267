#include "core/async/task.h"

void Waiting::await_suspend(std::coroutine_handle<> coroutine) {
    if (waiter.isOver()) return coroutine.destroy();
    wait.suspend(coroutine);
    waiter.join(wait);
    wait.join(work->waits);
}

Task<> allOf(QList<Task<>> tasks) {
    for (const auto &task : tasks) co_await task.finish();
    for (const auto &task : tasks) co_await task;
}
