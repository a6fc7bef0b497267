#pragma once
#include "core/async/task.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTimer>

#include <ctime>
#include <sys/resource.h>

// How long the event loop ran without coming back. The time in which it could have gone on is left out: when other
// programs had the processor, and, as this machine may share it with others, when it stood without having to wait.
class Standstill {
public:
    Standstill() {
        QObject::connect(&timer, &QTimer::timeout, &timer, [this] {
            const Moment before = std::exchange(last, Moment());
            const bool hadToWait = last.waits != before.waits; // for a lock, a disk or another process
            const qint64 turn = last.time - before.time - (last.queued - before.queued);
            longest = std::max(longest, hadToWait ? turn : last.work - before.work);
        });
        timer.start(0);
    }
    double milliseconds() const { return double(longest) / 1e6; }

private:
    struct Moment { // of this thread, in nanoseconds
        qint64 time = read(CLOCK_MONOTONIC), work = read(CLOCK_THREAD_CPUTIME_ID);
        qint64 queued = timeInQueue(); // for a processor
        long waits = countWaits();

        static qint64 read(clockid_t clock) {
            timespec now{};
            clock_gettime(clock, &now);
            return now.tv_sec * 1'000'000'000 + now.tv_nsec;
        }
        static qint64 timeInQueue() {
            QFile file("/proc/thread-self/schedstat");
            return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() : 0;
        }
        static long countWaits() {
            rusage used{};
            getrusage(RUSAGE_THREAD, &used);
            return used.ru_nvcsw;
        }
    };

    QTimer timer;
    Moment last;
    qint64 longest = 0;
};

template<class T> T finished(Task<T> task) {
    while (!task.ready()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return task.result();
}
