#pragma once
// Runs work on a thread of the pool: co_await onWorker([path] { return read(path); });
// The work gets copies; state is touched on the event loop alone. What it throws reaches whoever awaits it.
#include "core/async/task.h"

#include <QCoreApplication>
#include <QThreadPool>

template<class F> auto onWorker(F work) -> Task<std::invoke_result_t<F>> {
    using Result = std::invoke_result_t<F>;
    const Answer<Result> answer;
    QThreadPool::globalInstance()->start([answer, work = std::move(work)]() mutable {
        const auto deliver = [](auto give) { QMetaObject::invokeMethod(QCoreApplication::instance(), std::move(give), Qt::QueuedConnection); };
        try {
            if constexpr (std::is_void_v<Result>) {
                work();
                deliver([answer = std::move(answer)] { answer.give(); });
            } else {
                deliver([answer = std::move(answer), result = std::make_shared<Result>(work())] { answer.give(std::move(*result)); });
            }
        } catch (...) {
            deliver([answer = std::move(answer), failure = std::current_exception()] { answer.fail(failure); });
        }
    });
    return answer.task();
}
