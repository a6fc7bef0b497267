#include "core/async/on_worker.h"

#include <QCoreApplication>
#include <QThreadPool>

void runOnPool(std::function<void()> work, QThreadPool *pool) {
    (pool ? pool : QThreadPool::globalInstance())->start(std::move(work));
}

void runOnEventLoop(std::function<void()> work) {
    auto *application = QCoreApplication::instance();
    if (!application) return;
    // Either thread may be the last to let go of the call; what the work holds has to go on the event loop.
    const auto held = std::make_shared<std::function<void()>>(std::move(work));
    const auto run = [held] { std::exchange(*held, nullptr)(); };
    QMetaObject::invokeMethod(application, run, Qt::QueuedConnection);
}
