#include "app/session_timeout_manager.h"

#include "core/providers/connectivity_notifier.h"
#include "features/auth/application/auth_service.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/toasts.h"

#include <QApplication>
#include <QNativeGestureEvent>

using namespace std::chrono_literals;

namespace {

constexpr std::chrono::hours longestRest = 24h * 30;

// Neither keys nor the wheel count.
bool isMove(const QEvent &event) {
    switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin:
        return true;
    case QEvent::MouseMove:
        return static_cast<const QMouseEvent &>(event).buttons() == Qt::NoButton;
    case QEvent::NativeGesture:
        return static_cast<const QNativeGestureEvent &>(event).gestureType() == Qt::BeginNativeGesture;
    default:
        return false;
    }
}

} // namespace

SessionTimeoutManager::SessionTimeoutManager(Scope &scope, QWidget *window)
    : QObject(window), scope(scope), window(window), clock(scope.read(clockProvider)), lastMove(clock->instant()) {
    qApp->installEventFilter(this);
    scope.listen(signedInUserProvider, this, [this](auto &&...) { lastMove = clock->instant(); });
    connect(qApp, &QApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive) (void)this->scope.notifier(authStateProvider).expireWhenOld();
    });
    scope.listen(connectivityProvider, this, [this](auto &&, ConnectionStatus status) {
        if (status == ConnectionStatus::Connected) (void)this->scope.notifier(authStateProvider).expireWhenOld();
    });
    (void)lookRegularly();
}

bool SessionTimeoutManager::eventFilter(QObject *, QEvent *event) {
    if (isMove(*event)) lastMove = clock->instant();
    return false;
}

bool SessionTimeoutManager::isAbandoned() const {
    const bool rests = clock->instant() - lastMove >= longestRest;
    return rests && scope.read(signedInUserProvider) && !CustomAppDialog::holdsInput(window);
}

Task<> SessionTimeoutManager::lookRegularly() {
    while (true) {
        co_await clock->delay(1h); // no timer runs for 30 days
        if (isAbandoned() && co_await scope.read(authServiceProvider)->canSignIn() && isAbandoned()) (void)endSession();
    }
}

Task<> SessionTimeoutManager::endSession() {
    co_await scope.notifier(authStateProvider).logout(false);
    showSnackBar({.text = "Session timed out due to inactivity.", .background = warningColor, .context = window});
}
