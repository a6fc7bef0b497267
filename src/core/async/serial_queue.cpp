#include "core/async/serial_queue.h"

Task<> SerialQueue::turn(const QString &key) {
    const Answer<void> turn;
    if (waiting.contains(key)) {
        waiting[key].append(turn);
    } else {
        waiting.insert(key, {});
        turn.give();
    }
    return turn.task();
}

void SerialQueue::next(const QString &key) {
    if (!waiting[key].isEmpty()) return waiting[key].takeFirst().give();
    waiting.remove(key);
    if (!waiting.isEmpty()) return;
    for (const auto &answer : std::exchange(waitingForIdle, {})) answer.give();
}

Task<> SerialQueue::idle() {
    const Answer<void> answer;
    if (waiting.isEmpty())
        answer.give();
    else
        waitingForIdle.append(answer);
    return answer.task();
}
