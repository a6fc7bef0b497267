#include "features/mail/widgets/email_launcher.h"

#include "core/log/debug_print.h"
#include "core/platform/opener.h"
#include "core/platform/sharing.h"
#include "features/mail/widgets/email_preview_dialog.h"
#include "features/mail/widgets/email_provider_dialog.h"
#include "features/shared/domain/delta_text.h"
#include "features/shared/widgets/alert_dialog.h"
#include "features/shared/widgets/status_dialogs.h"
#include "features/shared/widgets/toasts.h"

#include <QPointer>
#include <QWidget>

namespace {

using Screen = QPointer<QWidget>;

void warn(const QWidget *screen, const QString &text) {
    if (screen) showSnackBar({.text = text, .background = warningColor, .context = screen});
}

void tellError(const QWidget *screen, const QString &text) {
    if (screen) ToastHelper::showErrorToast(screen, text);
}

// Empty when it could not be made; the user knows it then.
Task<QString> madeDocument(Screen screen, EmailAttachment attachment) {
    showSnackBar({.text = "Preparing preview...",
                  .background = successColor,
                  .duration = std::chrono::seconds(20),
                  .context = screen});
    QString problem;
    try {
        const QString path = co_await attachment.makeDocument();
        hideSnackBars(screen);
        co_return path;
    } catch (const std::exception &failure) {
        problem = QString::fromUtf8(failure.what());
    }
    debugPrint("Error generating attachment: " + problem);
    hideSnackBars(screen);
    if (screen)
        co_await showAlert(screen,
                           {.title = attachment.documentType + " Not Attached",
                            .text = "It could not be prepared: " + problem + "\n\n" +
                                    (attachment.isRequired ? "Without it the email isn't sent."
                                                           : "The email that you will see now comes without it.")});
    co_return QString();
}

Task<Sent> sendThroughGmail(Scope &scope, Screen screen, EmailDraft draft, EmailAttachment attachment) {
    QStringList files;
    if (!attachment.promoPack.isEmpty()) files << attachment.promoPack;
    GeneratedFile document{{}, attachment.documentType};
    if (attachment.makeDocument) document.path = co_await madeDocument(screen, attachment);
    if (!document.path.isEmpty()) files << document.path;
    if (!screen || (attachment.isRequired && document.path.isEmpty())) co_return Sent::No;
    co_return co_await showEmailPreview(scope, screen, std::move(draft), std::move(files), std::move(document));
}

Task<bool> savedDocument(Screen screen, EmailAttachment attachment) {
    try {
        co_return co_await attachment.saveDocument();
    } catch (const std::exception &failure) {
        tellError(screen, attachment.documentType + " could not be saved: " + QString::fromUtf8(failure.what()));
        co_return false;
    }
}

// False: the user has changed his mind, or there is nothing to attach.
Task<bool> remindOfFiles(Scope &scope, Screen screen, QString provider, EmailAttachment attachment) {
    if (!attachment.promoPack.isEmpty()) {
        co_await showPromoPack(scope, screen, attachment.promoPack);
        if (!screen) co_return false;
        if (!co_await showAttachmentInfoDialog(screen, "Promo Pack (EPK)", provider, attachment.promoPack))
            co_return false;
    }
    if (!attachment.saveDocument) co_return true;
    if (!co_await savedDocument(screen, attachment) || !screen) co_return false;
    co_return co_await showAttachmentInfoDialog(screen, attachment.documentType, provider);
}

Task<Sent> shareFile(Scope &scope, Screen screen, EmailDraft draft, QString path) {
    try {
        co_await scope.read(sharingProvider)
            ->share({.text = stripHtml(draft.body),
                     .subject = draft.subject,
                     .files = {path},
                     .recipient = draft.recipient});
        co_return Sent::Maybe;
    } catch (const std::exception &failure) {
        tellError(screen, "Could not share: " + QString::fromUtf8(failure.what()));
        co_return Sent::No;
    }
}

Task<Sent> openDraft(Scope &scope, Screen screen, QString provider, EmailDraft draft, EmailAttachment attachment) {
    const QUrl address = composeAddress(provider, draft, scope.read(installationProvider));
    if (address.isEmpty()) {
        warn(screen, "Could not generate email link.");
        co_return Sent::No;
    }
    const bool isProgram = provider == defaultAppProvider;
    const QString carried = isProgram ? std::exchange(attachment.promoPack, {}) : QString();
    if (!co_await remindOfFiles(scope, screen, provider, attachment) || !screen) co_return Sent::No;
    if (!carried.isEmpty()) co_return co_await shareFile(scope, screen, draft, carried);
    if (co_await scope.read(openerProvider)->openLink(address)) co_return Sent::Maybe;
    warn(screen, isProgram ? "Could not launch your default email client."
                           : "Could not open " + provider + " in your browser.");
    co_return Sent::No;
}

} // namespace

Task<Sent> launchEmail(Scope &scope, QWidget *context, EmailDraft draft, EmailAttachment attachment) {
    const Screen screen = context;
    const QString problem = attachment.makeDocument ? problemWithRecipient(draft) : QString();
    if (!problem.isEmpty()) {
        warn(screen, problem + " Please correct it first.");
        co_return Sent::No;
    }
    const QString provider = co_await chosenEmailProvider(scope, context);
    if (provider.isEmpty() || !screen) co_return Sent::No;
    if (provider == gmailProvider)
        co_return co_await sendThroughGmail(scope, screen, std::move(draft), std::move(attachment));
    co_return co_await openDraft(scope, screen, provider, std::move(draft), std::move(attachment));
}

Task<Sent> launchEmailComposer(Scope &scope, QWidget *context, EmailDraft draft, EmailAttachment attachment) {
    const Screen screen = context;
    const QString provider = co_await chosenEmailProvider(scope, context);
    if (provider.isEmpty() || !screen) co_return Sent::No;
    co_return co_await openDraft(scope, screen, provider, std::move(draft), std::move(attachment));
}

Task<> showPromoPack(Scope &scope, QWidget *context, QString path) {
    const Screen screen = context;
    if (!co_await scope.read(openerProvider)->showInFolder(path))
        tellError(screen, "Could not show EPK file: no program takes " + path);
}
