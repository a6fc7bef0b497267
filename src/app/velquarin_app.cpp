#include "app/velquarin_app.h"

#include "app/window_geometry.h"
#include "core/platform/local_boxes.h"
#include "core/platform/preferences.h"
#include "core/services/background_service.h"
#include "core/services/notification_service.h"
#include "core/theme/apply_theme.h"
#include "core/theme/logo.h"
#include "core/widgets/session_timeout_manager.h"
#include "core/widgets/spinner.h"
#include "core/widgets/tab_order.h"
#include "features/auth/data/auth_repository.h"
#include "features/auth/presentation/auth_wrapper.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/tours/presentation/main_scaffold.h"
#include "features/tours/providers/tour_repository_provider.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QScreen>
#include <QTimer>

VelquarinApp::VelquarinApp(Scope &scope) : scope(scope), screen(new Spinner(36)) {
    followThemeMode(scope, this);
    setWindowTitle("Velquarin");
    setMinimumSize(smallestWindow);
    setGeometry(firstWindowGeometry(QWidget::screen()->geometry()));
    (new QVBoxLayout(this))->addWidget(screen, 0, Qt::AlignCenter);
}

bool VelquarinApp::event(QEvent *event) {
    if (event->type() == QEvent::Paint && !std::exchange(isShown, true))
        QTimer::singleShot(0, this, &VelquarinApp::goOn);
    return QWidget::event(event);
}

void VelquarinApp::goOn() {
    delete std::exchange(screen, new AuthWrapper(scope, [](Scope &scope) { return new MainScaffold(scope); }));
    layout()->addWidget(screen);
    setWindowIcon(logoIcon());
    new SessionTimeoutManager(scope, this);
    (void)scope.read(notificationServiceProvider)->init();
    (void)scope.read(backgroundServiceProvider)->initialize();
}

// Qt itself passes over what lies before the main part of a control, like the tools of a text editor.
bool VelquarinApp::focusNextPrevChild(bool next) { return moveFocusWithin(this, next); }

void VelquarinApp::closeEvent(QCloseEvent *event) {
    if (!isSaved && (!closing || closing->ready())) closing = closeWhenSaved();
    event->setAccepted(isSaved); // it may have been quick
}

Task<> VelquarinApp::closeWhenSaved() {
    setFocus(); // finishes what is being typed
    CustomAppDialog::closeAll(this);
    QString failure;
    try {
        co_await save();
    } catch (const std::exception &error) {
        failure = QString::fromUtf8(error.what());
    }
    isSaved = failure.isEmpty() || co_await showConfirmationDialog(this, "Close without saving?",
                                                                   "Your latest changes could not be saved: " + failure,
                                                                   "Close", {.isDestructive = true});
    if (isSaved) close();
}

Task<> VelquarinApp::save() {
    co_await scope.read(tourRepositoryProvider)->idle();
    co_await scope.read(authRepositoryProvider)->idle();
    co_await scope.read(preferencesProvider)->written();
    co_await scope.read(localBoxesProvider)->written();
}
