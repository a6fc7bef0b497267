#include "app/return_watch.h"

#include "core/providers/last_return_provider.h"

#include <QCoreApplication>

namespace {

constexpr std::chrono::minutes aWhile(1);

bool isUse(QEvent::Type type) {
    return type == QEvent::MouseMove || type == QEvent::MouseButtonPress || type == QEvent::Wheel ||
           type == QEvent::KeyPress || type == QEvent::TouchBegin;
}

} // namespace

ReturnWatch::ReturnWatch(Scope &scope, QObject *parent)
    : QObject(parent), scope(scope), clock(scope.read(clockProvider)), lastUse(clock->instant()) {
    qApp->installEventFilter(this);
}

bool ReturnWatch::eventFilter(QObject *, QEvent *event) {
    if (!isUse(event->type())) return false;
    const Instant now = clock->instant();
    if (now - std::exchange(lastUse, now) >= aWhile) scope.write(lastReturnProvider, now);
    return false;
}
