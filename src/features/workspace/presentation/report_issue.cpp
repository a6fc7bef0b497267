#include "features/workspace/presentation/report_issue.h"

#include "core/log/log_service.h"
#include "core/platform/installation.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/instant_notice.h"
#include "features/shared/domain/support_report.h"
#include "features/shared/widgets/gmail_sign_in.h"
#include "features/shared/widgets/toasts.h"
#include "features/workspace/presentation/report_issue_dialog.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QPointer>
#include <QWidget>

namespace {

Task<MailResult> sendReport(Scope &scope, QWidget *context, QString report, QString logFile) {
    const QString supportMailbox = scope.read(installationProvider).supportMailbox;
    const auto mailbox = co_await signInToGmail(scope, context);
    if (!mailbox) co_return MailResult{Sent::No, "Sign-in cancelled or failed."};
    MailResult result = co_await mailbox->sendEmail(
        {.recipient = supportMailbox, .subject = "Velquarin Support Request", .body = report, .files = {logFile}});
    if (result.sent == Sent::No) result.problem.prepend("Failed to send email. ");
    co_return result;
}

void offerToCopy(const QWidget *screen, const QString &problem, const QString &report) {
    showSnackBar({.text = problem,
                  .background = &AppTheme::error,
                  .duration = std::chrono::seconds(10),
                  .action = "Copy Report",
                  .onAction = [report] { QGuiApplication::clipboard()->setText(report); },
                  .context = screen});
}

} // namespace

Task<> reportIssue(Scope &scope, QWidget *context) {
    const QPointer<QWidget> screen = context;
    if (scope.read(installationProvider).supportMailbox.isEmpty())
        co_return showSnackBar({.text =
                                    "This installation of Velquarin has no support mailbox. Please ask whoever set it "
                                    "up.",
                                .background = &AppTheme::error,
                                .context = screen});
    try {
        const QString logFile = co_await scope.read(logServiceProvider)->exportLogs();
        if (!screen) co_return;
        const auto description = co_await ReportIssueDialog::show(scope, screen);
        if (!description || !screen) co_return;
        ReportIssueDialog::keep(scope, *description); // until it is sent
        const QString userId = scope.read(signedInUserIdProvider);
        const QString report = supportReport(scope.read(signedInUserProvider), *description);
        const MailResult result = co_await sendReport(scope, screen, report, logFile);
        if (scope.read(signedInUserIdProvider) != userId) co_return;
        if (result.sent != Sent::Yes) co_return offerToCopy(screen, result.problem, report);
        ReportIssueDialog::keep(scope, {});
        showSnackBar({.text = "Report sent successfully!", .background = successColor, .context = screen});
        notifyNow(scope, "Report Sent!");
    } catch (const std::exception &failure) {
        if (screen) showSnackBar({.text = "Error: " + QString::fromUtf8(failure.what()), .context = screen});
    }
}
