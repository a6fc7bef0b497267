#include "app/end_signals.h"

#include "app/velquarin_app.h"

#include <QSocketNotifier>

#ifdef Q_OS_UNIX
#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace {

int signalled[2]; // a signal may do hardly more than write to a pipe

void tell(int) {
    const char any = 0;
    if (write(signalled[1], &any, 1) < 0) _exit(1);
}

} // namespace

void closeOnSignals(VelquarinApp *window) {
    if (pipe2(signalled, O_CLOEXEC | O_NONBLOCK) != 0) return;
    struct sigaction action{};
    action.sa_handler = &tell;
    action.sa_flags = int(SA_RESTART | SA_RESETHAND);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaction(signal, &action, nullptr);
    auto *pipe = new QSocketNotifier(signalled[0], QSocketNotifier::Read, window);
    QObject::connect(pipe, &QSocketNotifier::activated, window, [window, pipe] {
        pipe->setEnabled(false);
        window->closeUnasked();
    });
}
#else
void closeOnSignals(VelquarinApp *) {}
#endif
