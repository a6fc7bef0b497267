#pragma once
// What a user who has signed in can do with the Gmail mailbox.
//
//     const MailResult result = co_await mailbox->sendEmail({.recipient = address, .subject = subject, .body = body});
//     if (result.sent == Sent::No) tell(result.problem);
//
// What reads throws when it fails, so that a failed load is never taken for an empty one.
#include "core/http/http_client.h"
#include "core/platform/connectivity.h"
#include "core/services/gmail_credentials.h"
#include "core/services/mail_result.h"
#include "core/services/mail_writing.h"

class GmailApi : public QObject, public std::enable_shared_from_this<GmailApi> {
public:
    struct Needs {
        Installation::OAuthClient client;
        GmailCredentials credentials;
        std::shared_ptr<Clock> clock;
        std::function<void(const GmailApi &mailbox)> onSignInOver; // its credentials are of no use any more
        std::shared_ptr<Connectivity> connectivity = {};           // learns whether the mailbox can be reached
    };
    explicit GmailApi(Needs needs);

    Task<MailResult> sendEmail(OutgoingMail mail, std::stop_token stop = {}); // also when its caller has gone

    // At most 50, each with "id" and "historyId". Only a thread whose historyId has changed needs to be read again.
    Task<Json::List> listThreads(QString query);
    Task<Json> getThread(QString id); // its "messages" are read with parseMessage()
    Task<QByteArray> downloadAttachment(QString attachmentId, QString messageId);
    Task<QString> emailAddress(); // the user's own; asked for once

    Task<bool> isUsable(); // false when the user has to sign in again
    void close();          // all that is asked from now on fails

private:
    Task<HttpAnswer> send(HttpRequest request);
    Task<Json> ask(QString what, QByteArray path);
    HttpRequest request(const QByteArray &path) const;
    bool hasExpired() const;
    Task<> renew();
    Task<> askForRenewal();
    [[noreturn]] void refuse(const GmailSignInOver &why = GmailSignInOver()); // the credentials are of no use any more

    const Needs needs;
    std::optional<GmailCredentials> credentials;
    std::optional<Task<>> renewal; // the latest
    QString ownAddress;
    HttpClient http;
};
