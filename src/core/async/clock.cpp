#include "core/async/clock.h"

#include <QTimer>

DateTime Clock::now() const { return DateTime::now(); }

Task<> Clock::delay(std::chrono::milliseconds time) {
    const Answer<void> answer;
    QTimer::singleShot(time, QCoreApplication::instance(), [answer] { answer.give(); });
    return answer.task();
}

std::shared_ptr<Clock> systemClock(Ref &) { return std::make_shared<Clock>(); }
