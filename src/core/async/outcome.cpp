#include "core/async/outcome.h"

#include "core/async/thread_sanitizer.h"
#include "core/log/debug_print.h"

#include <QCoreApplication>

QString failureText(const std::exception_ptr &failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception &error) {
        return QString::fromUtf8(error.what());
    } catch (const Abandoned &) {
        return "the work was given up";
    } catch (...) {
        return "unknown failure";
    }
}

namespace {

bool isAbandoned(const std::exception_ptr &failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Abandoned &) {
        return true;
    } catch (...) {
        return false;
    }
}

} // namespace

Completion::~Completion() {
    if (failure && !seen && !isAbandoned(failure))
        debugPrint("[Task] Nobody looked at this failure: " + failureText(failure));
}

void Completion::fail(std::exception_ptr why) {
    failure = std::move(why);
    ready = true;
}

void Completion::wake() {
    while (!waits.empty()) waits.front()->resume();
}

void Completion::throwIfFailed() {
    if (!ready) throw std::logic_error("the work is still running");
    seen = true;
    if (failure) std::rethrow_exception(failure);
}

void abandon(std::shared_ptr<Completion> completion) {
    auto *application = QCoreApplication::instance();
    if (!application) return;
    const auto tell = [completion = std::move(completion)] {
        if (completion->isReady()) return;
        completion->fail(std::make_exception_ptr(Abandoned()));
        completion->wake();
    };
    QMetaObject::invokeMethod(application, handedOver(tell), Qt::QueuedConnection);
}
