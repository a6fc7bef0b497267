#pragma once
// Waits for whichever comes first:
//     const Answer<void> isOver;
//     (void)giveAfter(work(), isOver);
//     (void)giveAfter(clock->delay(longest), isOver);
//     co_await isOver.task();
#include "core/async/task.h"

inline Task<> giveAfter(Task<> work, Answer<void> answer) {
    co_await work.finish();
    answer.give();
}
