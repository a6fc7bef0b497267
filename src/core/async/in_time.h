#pragma once
// For who waits for something that may never come:
//     if (!co_await inTime(*this, reading, clock->delay(5s))) ...
#include "core/async/task.h"

// True when the work is done, whether well or badly; false when the time is over: the work then goes on without it. What
// still waits then goes with its owner.
Task<bool> inTime(const QObject &owner, Task<> work, Task<> time);
