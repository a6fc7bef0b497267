#include "core/platform/wake_lock.h"

#include "core/platform/session_bus.h"

namespace {

constexpr BusMethod inhibit{"org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver",
                            "org.freedesktop.ScreenSaver", "Inhibit"};
constexpr BusMethod release{"org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver",
                            "org.freedesktop.ScreenSaver", "UnInhibit"};

class ScreenSaverLock final : public WakeLock {
public:
    Task<> turnOn(QString reason) override {
        if (!lock) lock = callSessionBus(inhibit, {"Velquarin", reason});
        return confirm(*lock);
    }
    Task<> turnOff() override { return giveBack(std::exchange(lock, std::nullopt)); }

private:
    static Task<> confirm(Task<QVariantList> lock) { co_await lock; }
    static Task<> giveBack(std::optional<Task<QVariantList>> lock) {
        if (!lock) co_return;
        const QVariantList cookie = co_await *lock;
        co_await callSessionBus(release, cookie);
    }
    std::optional<Task<QVariantList>> lock;
};

} // namespace

std::shared_ptr<WakeLock> systemWakeLock(Ref &) { return std::make_shared<ScreenSaverLock>(); }
