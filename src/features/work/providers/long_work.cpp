#include "features/work/providers/long_work.h"

#include "features/auth/providers/auth_state_notifier.h"

LongWork::LongWork(Ref &ref, const QString &) : Notifier(ref, {}) {}
LongWork::~LongWork() { current.request_stop(); }

void LongWork::started() {
    scope.listen(signedInUserIdProvider, this, [this](const QString &, const QString &) { stop(); });
}

WorkRun LongWork::begin(const QString &text, int total) {
    current.request_stop();
    current = std::stop_source();
    setState({.text = text, .total = total, .isRunning = true});
    return {*this, current};
}

void LongWork::stop(const QString &message) {
    if (!state().isRunning) return;
    current.request_stop(); // may run what waits for it, and that may begin anew
    if (current.stop_requested()) setState({.message = message});
}

QString LongWork::takeMessage() {
    const QString message = state().message;
    if (!message.isEmpty()) change([](WorkProgress &progress) { progress.message.clear(); });
    return message;
}

WorkRun::WorkRun(LongWork &work, std::stop_source stop) : work(&work), stop(std::move(stop)) {}

WorkRun::~WorkRun() {
    if (work && stop.stop_possible()) end();
}

void WorkRun::tell(int done) const {
    if (work) work->tell(*this, [done](WorkProgress &progress) { progress.done = done; });
}

void WorkRun::tell(const QString &text) const {
    if (work) work->tell(*this, [&text](WorkProgress &progress) { progress.text = text; });
}

void WorkRun::tell(const QString &text, int done, int total) const {
    if (work)
        work->tell(*this, [&](WorkProgress &progress) {
            progress.text = text;
            progress.done = done;
            progress.total = total;
        });
}

void WorkRun::end(const QString &message) const {
    if (work)
        work->tell(*this, [&message](WorkProgress &progress) {
            if (progress.isRunning) progress = {.message = message};
        });
}

void WorkRun::fail(const QString &message) const {
    if (work)
        work->tell(*this, [&message](WorkProgress &progress) { progress = {.message = message, .hasFailed = true}; });
}

#include "moc_long_work.cpp"
