#include "core/providers/today_notifier.h"

using namespace std::chrono_literals;

// At midnight, and once a minute: the user may have flown to another zone, or the machine slept.
Task<> TodayNotifier::follow() {
    const auto clock = scope.read(clockProvider);
    while (mounted()) {
        const DateTime now = clock->now();
        setState(now.date());
        const auto untilMidnight = std::chrono::ceil<std::chrono::milliseconds>(DateTime(now.date().addDays(1)) - now);
        co_await clock->delay(std::min<std::chrono::milliseconds>(untilMidnight, 1min));
    }
}
