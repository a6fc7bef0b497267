#pragma once
// Runs work one after another in the order in which it came, with a queue of its own for each key:
//
//     const bool written = co_await changes.run(tourId, [this, tour] { return write(tour); });
//
// Work must not wait for other work of its own key: that would never begin. When the queue goes, what has begun goes
// on; what has not is Abandoned.
#include "core/async/task.h"

#include <QHash>

class SerialQueue : public QObject {
public:
    template<class F> auto run(QString key, F work) -> std::invoke_result_t<F> {
        co_await turn(key);
        const auto task = begin(std::move(work));
        co_await task.finish();
        next(key);
        co_return co_await task;
    }
    Task<> idle(); // until nothing is queued any more

private:
    template<class F> static auto begin(F work) -> std::invoke_result_t<F> { co_return co_await work(); }
    Task<> turn(const QString &key);
    void next(const QString &key);

    QHash<QString, QList<Answer<void>>> waiting; // a key is here as long as its work runs
    QList<Answer<void>> waitingForIdle;
};
