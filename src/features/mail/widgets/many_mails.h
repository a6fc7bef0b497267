#pragma once
// Many e-mails at once, each with a recipient and files of its own: a press release for every outlet, each invoice for
// its client. Whoever has some says what they are; all else is done here, in three steps:
//
//     Task<> emailAllInvoices(Scope &scope, QWidget *context, QString tourId) {
//         const QPointer<QWidget> screen = context;
//         const QString provider = co_await providerForMany(scope, screen, tourId, "Bulk invoices are");
//         if (provider.isEmpty() || !screen) co_return;
//         const QList<MailItem> invoices = unissuedInvoices(...);
//         if (invoices.isEmpty()) co_return showSnackBar({.text = "No unissued invoices with valid emails found."});
//         const ManyMailsQuestion question{.title = "Email All Invoices?", .found = "unissued invoices with valid emails",
//                                          .document = "invoice PDF", .recipient = "client"};
//         if (!co_await confirmMany(screen, provider, invoices.size(), question) || !screen) co_return;
//         co_await sendMany(scope, screen, provider,
//                           {.tourId = tourId,
//                            .items = invoices,
//                            .write = [&scope, tourId](const QString &key) { return writeInvoiceMail(scope, tourId, key); },
//                            .record = changeWhenSent(scope, tourId, &withInvoicesIssued),
//                            .makeFile = [&scope, tourId](const QString &key) { return invoicePdf(scope, tourId, key); },
//                            .title = "Sending Invoices",
//                            .document = "Invoice"});
//     }
//
// Gmail sends them with their files. For the user's mail program he saves the files once, gets a draft for each e-mail,
// and says at the end which of them went out.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/mail/domain/compose_address.h"
#include "features/mail/domain/mail_report.h"
#include "features/tours/domain/tour.h"

class QWidget;
enum class Sent;

// Through which provider many e-mails can go out: Gmail or "Default App". Who has none yet is asked. Empty when there is
// none; who has another one is told so: "Bulk invoices are" currently only available for ...
Task<QString> providerForMany(Scope &scope, QWidget *screen, QString tourId, QString what);

struct ManyMailsQuestion {
    QString title;     // "Email All Invoices?"
    QString found;     // "unissued invoices with valid emails"
    QString document;  // "invoice PDF"
    QString recipient; // "client"
};
Task<bool> confirmMany(QWidget *screen, QString provider, qsizetype count, ManyMailsQuestion question);

struct ManyMails {
    QString tourId;
    QList<MailItem> items;
    // Called for each at its turn, so that it is written from the tour and the template as they are then. What it throws
    // is told as the reason why this one isn't sent.
    std::function<Task<EmailDraft>(QString key)> write;
    // Right after one went out, and after the user has said it of some. Returns why it could not be stored, else nothing.
    std::function<Task<QString>(QStringList keys, Sent sent)> record;
    // The path of the document that goes along; see OutgoingFiles. Without it that e-mail isn't sent.
    std::function<Task<QString>(QString key)> makeFile = {};
    bool isOneFile = false; // the same for all

    QString title = "Sending Emails";                    // while they are sent
    QString document = {};                               // as people call the file: "Invoice"
    QString allSent = "Finished! Sent %1 of %1 emails."; // at the end
    QString allOpened = "Opened %1 drafts.";
};
Task<> sendMany(Scope &scope, QWidget *screen, QString provider, ManyMails mails);

// For `record`: how a tour changes when e-mails went out.
std::function<Task<QString>(QStringList keys, Sent sent)>
changeWhenSent(Scope &scope, const QString &tourId, std::function<Tour(Tour latest, const QStringList &keys)> change);
