#include "support/mailbox.h"

#include "support/run_loop.h"

#include <QNetworkAccessManager>
#include <QNetworkReply>

void signInToMailbox(FakeSecretStore &secrets) {
    secrets.secrets["gmail_windows_credentials"] =
        R"({"access_token": "mail-1", "refresh_token": "renew-1", "expiry": "2099-01-01T00:00:00.000Z"})";
}

int visit(const QUrl &page) {
    QNetworkAccessManager browser;
    QNetworkReply *reply = browser.get(QNetworkRequest(page));
    (void)runUntil([reply] { return reply->isFinished(); });
    return reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
}
