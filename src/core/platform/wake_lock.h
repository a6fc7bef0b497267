#pragma once
#include "core/async/task.h"
#include "core/state/scope.h"

// Keeps the machine awake during long work. Failures are PlatformErrors.
class WakeLock {
public:
    virtual ~WakeLock() = default;
    virtual Task<> turnOn(QString reason) = 0; // once on, turning it on again changes nothing
    virtual Task<> turnOff() = 0;
};

std::shared_ptr<WakeLock> systemWakeLock(Ref &ref);
inline constexpr Service<WakeLock> wakeLockProvider{&systemWakeLock};
