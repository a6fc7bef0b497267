#pragma once
#include "core/async/task.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTimer>

// How long the event loop ran without coming back.
class Standstill {
public:
    Standstill() {
        sinceLast.start();
        QObject::connect(&timer, &QTimer::timeout, &timer, [this] {
            longest = std::max(longest, sinceLast.nsecsElapsed());
            sinceLast.start();
        });
        timer.start(0);
    }
    double milliseconds() const { return double(longest) / 1e6; }

private:
    QTimer timer;
    QElapsedTimer sinceLast;
    qint64 longest = 0;
};

template<class T> T finished(Task<T> task) {
    while (!task.ready()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return task.result();
}
