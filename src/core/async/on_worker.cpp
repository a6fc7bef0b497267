#include "core/async/on_worker.h"

#include "core/async/end_workers.h"
#include "core/async/thread_sanitizer.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QMutex>
#include <QSet>
#include <QThreadPool>

namespace {

struct UsedPools {
    QMutex mutex;
    QSet<QThreadPool *> pools; // of which each lives as long as the program
};

UsedPools &used() {
    static UsedPools used;
    return used;
}

QSet<QThreadPool *> ownPools() {
    const QMutexLocker lock(&used().mutex);
    return used().pools;
}

} // namespace

void runOnPool(std::function<void()> work, QThreadPool *pool) {
    if (!pool) return QThreadPool::globalInstance()->start(handedOver(std::move(work)));
    const QMutexLocker lock(&used().mutex);
    used().pools.insert(pool);
    pool->start(handedOver(std::move(work)));
}

void waitForWorkers() {
    QThreadPool::globalInstance()->waitForDone();
    for (QThreadPool *pool : ownPools()) pool->waitForDone();
}

bool endWorkers() {
    QThreadPool::globalInstance()->waitForDone();
    const QDeadlineTimer moment(300); // enough for what does end
    return std::ranges::all_of(ownPools(),
                               [&moment](QThreadPool *pool) { return pool->waitForDone(int(moment.remainingTime())); });
}

void runOnEventLoop(std::function<void()> work) {
    auto *application = QCoreApplication::instance();
    if (!application) return;
    // Either thread may be the last to let go of the call; what the work holds has to go on the event loop.
    const auto held = std::make_shared<std::function<void()>>(std::move(work));
    const auto run = [held] { std::exchange(*held, nullptr)(); };
    QMetaObject::invokeMethod(application, handedOver(run), Qt::QueuedConnection);
}
