#pragma once
#include <QCoreApplication>
#include <QDebug>
#include <QList>

#include <algorithm>
#include <ctime>
#include <functional>

// Prints how long the event loop's thread works on each step. What others do beside it doesn't count: this machine
// compiles, and files are stored on threads of their own. "rest" goes on after each step, unmeasured.
template<class Work, class Rest>
void measureSteps(const char *name, int times, int limit, const Work &work, const Rest &rest) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
    };
    QList<double> durations;
    for (int i = 0; i < times; ++i) {
        const double start = now();
        work(i);
        durations << now() - start;
        rest();
    }
    std::ranges::sort(durations);
    qInfo("%-32s median %5.1f ms   slowest %5.1f ms   (of %d)", name, durations[times / 2], durations.last(), limit);
}

template<class Work> void measureSteps(const char *name, int times, int limit, const Work &work) {
    measureSteps(name, times, limit, work, [] {});
}

// Each step with all that follows until the window is painted.
template<class Work>
void measure(const char *name, int times, int limit, const Work &work, const std::function<void()> &rest = [] {}) {
    const auto untilPainted = [&work](int i) {
        work(i);
        for (int turn = 0; turn < 4; ++turn) QCoreApplication::processEvents();
    };
    measureSteps(name, times, limit, untilPainted, rest);
}
