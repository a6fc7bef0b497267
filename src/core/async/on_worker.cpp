#include "core/async/on_worker.h"

#include <QCoreApplication>
#include <QThreadPool>

void runOnPool(std::function<void()> work) { QThreadPool::globalInstance()->start(std::move(work)); }

void runOnEventLoop(std::function<void()> work) {
    if (auto *application = QCoreApplication::instance())
        QMetaObject::invokeMethod(application, std::move(work), Qt::QueuedConnection);
}
