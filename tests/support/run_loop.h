#pragma once
// Turns the event loop in a test.
#include "core/async/task.h"

#include <chrono>
#include <functional>

// Until the condition holds; false when the limit came first.
[[nodiscard]] bool runUntil(const std::function<bool()> &condition,
                            std::chrono::milliseconds limit = std::chrono::seconds(60));

// Everything that is queued now and what follows from it at once, deletions included. Never waits.
void runPending();

// The result of work, as soon as it is there: EXPECT_EQ(resultOf(repository.load(id)), tour). Throws what the work
// threw.
template<class T> T resultOf(Task<T> task) {
    if (!runUntil([&task] { return task.ready(); })) throw std::runtime_error("the work did not end in time");
    return task.result();
}
