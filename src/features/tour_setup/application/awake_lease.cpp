#include "features/tour_setup/application/awake_lease.h"

#include "core/log/debug_print.h"

namespace {

Task<> toldInLog(Task<> work, QString complaint) {
    try {
        co_await work;
    } catch (const std::exception &error) {
        debugPrint(complaint + QString::fromUtf8(error.what()));
    }
}

} // namespace

AwakeLeases::Lease AwakeLeases::hold(const QString &reason) {
    if (auto lease = held.lock()) return lease;
    (void)toldInLog(lock->turnOn(reason), "[Wizard] Failed to enable Wakelock: ");
    const Lease lease(lock.get(), [lock = lock](const void *) {
        (void)toldInLog(lock->turnOff(), "[Wizard] Failed to disable Wakelock: ");
    });
    held = lease;
    return lease;
}

std::shared_ptr<AwakeLeases> makeAwakeLeases(Ref &ref) {
    return std::make_shared<AwakeLeases>(ref.read(wakeLockProvider));
}
