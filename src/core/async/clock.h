#pragma once
// Time and waiting come through here, so that no test waits.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/date_time.h"

#include <chrono>

class Clock {
public:
    Clock() = default;
    Clock(const Clock &) = delete;
    Clock &operator=(const Clock &) = delete;
    virtual ~Clock() = default;
    virtual Instant instant() const { return Instant::now(); }
    DateTime now() const; // as the clock on the wall here shows it, wherever the computer is by now
    virtual Task<> delay(std::chrono::milliseconds time);
};

std::shared_ptr<Clock> systemClock(Ref &ref);
inline constexpr Service<Clock> clockProvider{&systemClock};
