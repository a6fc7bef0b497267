#pragma once
// Runs work on a thread of the pool: const auto text = co_await onWorker([path] { return readFile(path); });
// The work gets copies of all that it needs; state is touched on the event loop alone. What it throws reaches whoever
// awaits it.
#include "core/async/task.h"

class QThreadPool;

// Any thread may call these. What is handed to the event loop is lost when the application ends first.
void runOnPool(std::function<void()> work, QThreadPool *pool = nullptr); // else the pool that all share
void runOnEventLoop(std::function<void()> work);

// Until no pool has anything left to do. Before the application ends: workers draw texts, whose fonts go with it.
void waitForWorkers();

template<class F> auto onWorker(F work, QThreadPool *pool = nullptr) -> Task<std::invoke_result_t<F>> {
    using Result = std::invoke_result_t<F>;
    struct Job { // goes where it came from: on the event loop
        F work;
        Answer<Result> answer;
        std::optional<typename Outcome<Result>::Stored> result;
        std::exception_ptr failure;

        void run() {
            try {
                if constexpr (std::is_void_v<Result>)
                    work(), result.emplace();
                else
                    result.emplace(work());
            } catch (...) {
                failure = std::current_exception();
            }
        }
        void deliver() {
            if (failure)
                answer.fail(failure);
            else if constexpr (std::is_void_v<Result>)
                answer.give();
            else
                answer.give(std::move(*result));
        }
    };
    auto job = std::make_shared<Job>(std::move(work));
    auto task = job->answer.task();
    runOnPool(
        [job = std::move(job)]() mutable {
            job->run();
            runOnEventLoop([job = std::move(job)] { job->deliver(); });
        },
        pool);
    return task;
}
