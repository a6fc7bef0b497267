#pragma once
// Sends one e-mail after the other, as a LongWork that the user watches and may cancel. One that fails doesn't keep the
// others back, and each is recorded right after it went out. Screens begin with sendMany(); see many_mails.h.
#include "core/async/task.h"
#include "core/services/mail_result.h"
#include "features/mail/domain/compose_address.h"
#include "features/mail/domain/mail_report.h"
#include "features/tours/domain/tour.h"
#include "features/work/providers/long_work.h"

// Stores which of some e-mails went out; those with Sent::No didn't, though they were written. Returns why it could not,
// else nothing.
using MailRecord = std::function<Task<QString>(QStringList keys, Sent sent)>;
// How a tour changes when e-mails went out.
MailRecord changeWhenSent(Scope &scope, const QString &tourId,
                          std::function<Tour(Tour latest, const QStringList &keys)> change);

// What others have sent of a tour's e-mails, also on another computer of the same user. Takes some seconds at most.
Task<> learnWhatOthersSent(Scope &scope, const QString &tourId);

// Thrown for an e-mail that must not go out any more, say because others have sent it: trying again is in vain.
struct NotToBeSent : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct ManyMails {
    QString tourId;
    QList<MailItem> items;
    // Called for each at its turn, so that it is written from the tour and the template as they are then. What it throws
    // is told as the reason why this one isn't sent.
    std::function<Task<EmailDraft>(QString key)> write;
    MailRecord record; // called right after one went out, and when the user has said it of some
    // The path of the document that goes along; see OutgoingFiles. When it throws, that e-mail isn't sent.
    std::function<Task<QString>(QString key)> makeFile = {};
    bool isOneFile = false;     // the same for all
    QString promoPack = {};     // the path of a file that the user has picked
    bool recordsDoubts = false; // the tour itself says which may have gone out; else this computer does

    QString title = "Sending Emails";                 // while they are sent
    QString document = {};                            // as people call the file: "Invoice"
    std::function<QString(qsizetype)> allSent = {};   // at the end; else "Finished! Sent 3 of 3 emails."
    std::function<QString(qsizetype)> allOpened = {}; // else "Opened 3 drafts."
    std::chrono::milliseconds pauseAfterMail{0}, pauseAfterDraft{800};
};

class GmailApi;

struct MailRoad { // by which they go out
    std::function<Task<MailResult>(EmailDraft draft, QStringList files, std::stop_token stop)> send;
    std::function<Task<bool>()> isOpen; // else the rest has to wait for another time
    std::chrono::milliseconds pause;    // between two of them
    QString what = "Sending";           // as the user reads it
};
MailRoad gmailRoad(Scope &scope, std::shared_ptr<GmailApi> mailbox, std::chrono::milliseconds pause);

Task<MailReport> sendMails(Scope &scope, ManyMails mails, MailRoad road);

inline constexpr NotifierFamily<LongWork> mailWorkProvider; // by tour id
