#include "support/run_loop.h"

#include <QCoreApplication>
#include <QTimer>

namespace {

void turn(QEventLoop::ProcessEventsFlags flags) {
    QCoreApplication::processEvents(flags);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

} // namespace

bool runUntil(const std::function<bool()> &condition, std::chrono::milliseconds limit) {
    bool late = false;
    QTimer alarm;
    alarm.setSingleShot(true);
    alarm.callOnTimeout([&late] { late = true; });
    alarm.start(limit);
    QTimer look; // what files and other processes do is no event
    look.callOnTimeout([] {});
    look.start(std::chrono::milliseconds(20));
    while (!condition() && !late) turn(QEventLoop::WaitForMoreEvents);
    return !late || condition();
}

void runPending() {
    constexpr int turnsThatSettleAnything = 5;
    for (int i = 0; i < turnsThatSettleAnything; ++i) turn(QEventLoop::AllEvents);
}
