#pragma once
// Runs the event loop until a task is done: EXPECT_EQ(resultOf(service.load()), 3). Its failure is thrown on.
#include "core/async/task.h"

#include <QEventLoop>
#include <QTimer>

#include <optional>

template<class T> T resultOf(Task<T> task) {
    struct Reading {
        std::optional<std::conditional_t<std::is_void_v<T>, bool, T>> result;
        std::exception_ptr failure;
        bool done = false;
        QEventLoop loop;
    };
    const auto reading = std::make_shared<Reading>();
    const auto end = [](Task<T> task, std::shared_ptr<Reading> reading) -> Task<> {
        try {
            if constexpr (std::is_void_v<T>)
                co_await task;
            else
                reading->result.emplace(co_await task);
        } catch (...) {
            reading->failure = std::current_exception();
        }
        reading->done = true;
        reading->loop.quit();
    }(std::move(task), reading);
    if (!reading->done) {
        QTimer::singleShot(20'000, &reading->loop, &QEventLoop::quit);
        reading->loop.exec();
    }
    if (reading->failure) std::rethrow_exception(reading->failure);
    if (!reading->done) throw std::runtime_error("the task does not end");
    if constexpr (!std::is_void_v<T>) return *std::move(reading->result);
}
