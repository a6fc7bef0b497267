#pragma once
#include "core/async/task.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTimer>

// How long the event loop ran without coming back. The time in which it could have gone on but other programs had the
// processor is left out.
class Standstill {
public:
    Standstill() {
        sinceLast.start();
        waited = waitForProcessor();
        QObject::connect(&timer, &QTimer::timeout, &timer, [this] {
            const qint64 before = std::exchange(waited, waitForProcessor());
            longest = std::max(longest, sinceLast.nsecsElapsed() - (waited - before));
            sinceLast.start();
        });
        timer.start(0);
    }
    double milliseconds() const { return double(longest) / 1e6; }

private:
    static qint64 waitForProcessor() { // of this thread, in nanoseconds
        QFile file("/proc/thread-self/schedstat");
        return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() : 0;
    }

    QTimer timer;
    QElapsedTimer sinceLast;
    qint64 longest = 0, waited = 0;
};

template<class T> T finished(Task<T> task) {
    while (!task.ready()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return task.result();
}
