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
    virtual DateTime now() const; // local
    virtual Task<> delay(std::chrono::milliseconds time);
};

std::shared_ptr<Clock> systemClock(Ref &ref);
inline constexpr Service<Clock> clockProvider{&systemClock};
