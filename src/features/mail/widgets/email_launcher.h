#pragma once
// One e-mail to one recipient, through the mailbox or program that the user has chosen. It tells the user itself what
// goes wrong.
//
//     const Sent sent = co_await launchEmail(scope, this, {.recipient = address, .subject = subject, .body = html},
//                                            {.promoPack = path});
//     if (sent != Sent::No && screen) ... ask whether the venue counts as contacted
#include "core/async/task.h"
#include "core/services/mail_result.h"
#include "core/state/scope.h"
#include "features/mail/domain/compose_address.h"

class QWidget;

// What goes along. Gmail and mail programs take files; to a web mail's draft the user attaches them by hand, and is
// reminded of it.
struct EmailAttachment {
    QString promoPack = {}; // the path of the file that the user has picked

    // One that the application makes:
    QString documentType = {};                        // "Invoice"
    bool isRequired = false;                          // when it can't be made, nothing is sent
    std::function<Task<QString>()> makeDocument = {}; // its file, where the e-mail can take it; may fail
    std::function<Task<bool>()> saveDocument = {}; // where the user wants it, for other e-mails; false when he doesn't
};

// Yes: through Gmail, after the user has looked it over. Maybe: a mail program or web mail shows it, or Gmail's answer
// was lost. So only the user knows whether it went out: ask before anything counts on it. A document goes only to what
// isValidEmail() calls an address.
Task<Sent> launchEmail(Scope &scope, QWidget *context, EmailDraft draft, EmailAttachment attachment = {});

// The same, but the user always sends it himself: with Gmail, too, its web page opens.
Task<Sent> launchEmailComposer(Scope &scope, QWidget *context, EmailDraft draft, EmailAttachment attachment = {});

Task<> showPromoPack(Scope &scope, QWidget *context, QString path); // in the file manager
