#include "app/velquarin_app.h"

#include "app/auth_wrapper.h"
#include "app/pages.h"
#include "app/return_watch.h"
#include "app/session_timeout_manager.h"
#include "app/window_geometry.h"
#include "core/async/stop_token.h"
#include "core/platform/desktop_failures.h"
#include "core/platform/local_boxes.h"
#include "core/platform/notification_schedule.h"
#include "core/platform/outgoing_files.h"
#include "core/platform/preferences.h"
#include "core/services/background_service.h"
#include "core/services/notification_service.h"
#include "core/theme/apply_theme.h"
#include "core/theme/logo.h"
#include "core/theme/measures.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/settled_layouts.h"
#include "core/widgets/spinner.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/tell_row.h"
#include "features/auth/data/auth_repository.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/itinerary/providers/day_notices.h"
#include "features/mail/providers/mails_under_way.h"
#include "features/papers/providers/own_signatures.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/question_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/work/providers/unsaved_work.h"
#include "features/workspace/presentation/main_scaffold.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QEventLoopLocker>
#include <QScreen>
#include <QTimer>

namespace {

class Patience : public QObject { // ends the wait for it when it goes
public:
    explicit Patience(Task<> time) { (void)stopAfter(std::move(time)); }
    std::stop_token end() const { return stop.get_token(); }

private:
    Task<> stopAfter(Task<> time) {
        co_await time;
        stop.request_stop();
    }
    std::stop_source stop;
};

// The desktop may be asking for the password of the key store, and nobody answers.
Task<> storeSession(Scope &scope) {
    const Patience patience(scope.read(clockProvider)->delay(std::chrono::seconds(3)));
    co_await unlessStopped(scope.read(authRepositoryProvider)->idle(), patience.end());
}

// Writes what is not on disk yet: first the tours, from which other things may follow. Gives what went wrong.
Task<QString> saveAll(Scope &scope) {
    const std::function<Task<>()> steps[] = {
        [&scope] { return scope.read(tourRepositoryProvider)->written(); },
        [&scope] { return storeSession(scope); },
        [&scope] { return scope.read(preferencesProvider)->written(); },
        [&scope] { return scope.read(localBoxesProvider)->written(); },
    };
    QString problem;
    for (const auto &step : steps) {
        try {
            co_await step();
        } catch (const Abandoned &) {
            continue; // the others have something to write all the same
        } catch (const std::exception &error) {
            if (problem.isEmpty()) problem = QString::fromUtf8(error.what());
        }
    }
    co_return problem;
}

enum class Choice { TryAgain, Close };

Task<std::optional<Choice>> askWhatNow(QWidget *window, QString problem) {
    return askQuestion(window, Question<Choice>{
                                   .title = "Your Latest Changes Are Not Saved",
                                   .titleLook = {.role = TextRole::titleLarge, .weight = 700},
                                   .gap = Space::l,
                                   .text = problem + "\n\nMake room on the disk or see that its folder can be written, "
                                                     "then try again. If you close now, these changes are lost.",
                                   .gapAboveButtons = Space::xl,
                                   .buttons = {{"Close Anyway", Choice::Close, plainAnswer({18, 12})},
                                               {"Try again", Choice::TryAgain, positiveAnswer({18, 12}), true}},
                                   .dialog = {.maxWidth = 520,
                                              .showCloseButton = false,
                                              .contentPadding = QMargins(28, 28, 28, 24),
                                              .barrierDismissible = false},
                               });
}

} // namespace

VelquarinApp::VelquarinApp(Scope &scope) : scope(scope), screen(new Spinner(36)) {
    followThemeMode(scope, this);
    setWindowTitle("Velquarin");
    setAccessibleRole(this, QAccessible::Window);
    tellPartsInFocus(this);
    const QRect room = roomForWindow(QWidget::screen()->availableGeometry());
    setMinimumSize(smallestWindow.boundedTo(room.size())); // large texts make a display small
    setGeometry(firstWindowGeometry(QWidget::screen()->geometry(), room));
    (new QVBoxLayout(this))->addWidget(screen, 0, Qt::AlignCenter);
}

bool VelquarinApp::event(QEvent *event) {
    if (event->type() == QEvent::Paint && !std::exchange(isShown, true))
        QTimer::singleShot(0, this, &VelquarinApp::goOn);
    if (event->type() == QEvent::UpdateRequest) settleLayouts();
    if (event->type() == QEvent::WindowActivate && focusWidget() && !focusWidget()->isVisible())
        focusNextPrevChild(true); // it was hidden while the user was in another window
    return QWidget::event(event);
}

void VelquarinApp::goOn() {
    scope.write(pageTableProvider, shared(pageTable()));
    delete std::exchange(screen, new AuthWrapper(scope, [](Scope &scope) { return new MainScaffold(scope); }));
    layout()->addWidget(screen);
    setWindowIcon(logoIcon());
    new SessionTimeoutManager(scope, this);
    new ReturnWatch(scope, this);
    scope.watch(signedInUserIdProvider, this, [this](const QString &userId) {
        if (!userId.isEmpty())
            NotificationSchedule::setUser(*scope.read(localBoxesProvider)->open("notifications"), userId);
    });
    connect(scope.read(desktopFailuresProvider).get(), &DesktopFailures::told, this,
            [this](const QString &problem) { ToastHelper::showErrorToast(this, problem); });
    (void)scope.read(notificationServiceProvider)->init();
    followNotices(scope, this);
    forgetDeletedTours(scope, this);
    keepSigners(scope, this);
    (void)scope.read(backgroundServiceProvider)->initialize();
    (void)scope.read(outgoingFilesProvider)->deleteOld();
}

// Qt itself passes over what lies before the main part of a control, like the tools of a text editor.
bool VelquarinApp::focusNextPrevChild(bool next) { return moveFocusWithin(this, next); }

void VelquarinApp::closeEvent(QCloseEvent *event) {
    if (!isSaved && (!closing || closing->ready())) closing = closeWhenSaved();
    event->setAccepted(isSaved); // it may have been quick
}

void VelquarinApp::closeUnasked() {
    mayAsk = false;
    CustomAppDialog::closeAll(this);
    scope.notifier(backgroundTourProvider).clear();
    close();
}

Task<> VelquarinApp::closeWhenSaved() {
    if (mayAsk && !co_await mayLeave()) co_return;
    CustomAppDialog::closeAll(this);
    scope.notifier(backgroundTourProvider).clear(); // stops a generation, whose tour stays as it is by now
    setFocus();                                     // finishes what is being typed
    isSaved = co_await saved();
    if (!isSaved) co_return;
    const QEventLoopLocker goesOn; // Qt ends a program without a window
    hide();                        // what still goes to the web service needs nobody
    co_await scope.read(tourRepositoryProvider)->sendChanges();
    close();
}

Task<bool> VelquarinApp::mayLeave() {
    if (scope.read(mailsUnderWayProvider) > 0 && !co_await mayStopMails()) co_return false;
    if (scope.read(backgroundTourProvider).isGenerating && !co_await mayStopGeneration()) co_return false;
    if (CustomAppDialog::holdsInput(this)) {
        if (!co_await askToDiscard(this)) co_return false;
        CustomAppDialog::discardInput(this);
    } else if (!scope.read(unsavedWorkProvider).isEmpty()) {
        co_return co_await mayLeaveWork();
    }
    co_return true;
}

Task<bool> VelquarinApp::mayStopGeneration() {
    const QString tour = scope.read(backgroundTourProvider).tourName.value_or(QString());
    return showConfirmationDialog(this, "A Tour Is Being Set Up",
                                  "If you close Velquarin now, the setup of \"" + tour +
                                      "\" ends here. The tour stays, with everything that was found so far.",
                                  "Close Velquarin");
}

Task<bool> VelquarinApp::mayLeaveWork() {
    return showConfirmationDialog(this, "Close Velquarin?",
                                  "What you have written and not saved waits on this computer until you come back.",
                                  "Close Velquarin");
}

Task<bool> VelquarinApp::mayStopMails() {
    return showConfirmationDialog(
        this, "Emails Are Being Sent",
        "If you close Velquarin now, it isn't known whether the last one went out, and others stay unsent.",
        "Close Velquarin");
}

Task<bool> VelquarinApp::saved() {
    for (;;) {
        const QString problem = co_await saveAll(scope);
        if (problem.isEmpty()) co_return true;
        hideSnackBars(this); // that tell the same
        const auto choice = co_await askWhatNow(this, problem);
        if (choice != Choice::TryAgain) co_return choice == Choice::Close;
    }
}
