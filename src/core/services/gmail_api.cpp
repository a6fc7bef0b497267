#include "core/services/gmail_api.h"

#include "core/async/on_worker.h"
#include "core/http/web_address.h"
#include "core/log/debug_print.h"

#include <QFile>
#include <QFileInfo>

namespace {

const QString mayBeSent = "Gmail did not answer, so the e-mail may have been sent. Please look into your sent e-mails "
                          "before you send it again.";

void log(const QString &message) { debugPrint("[GmailService] " + message); }

QList<MailFile> readFiles(const QStringList &paths) {
    QList<MailFile> files;
    for (const QString &path : paths) {
        QFile file(path);
        const QString name = QFileInfo(path).fileName();
        if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error((name + " can't be read").toStdString());
        files.append({name, file.readAll()});
    }
    return files;
}

QByteArray requestBody(const OutgoingMail &mail, const QByteArray &boundary) {
    const QByteArray message = mimeMessage(mail, readFiles(mail.files), boundary);
    JsonObject body{{"raw", QString::fromLatin1(message.toBase64(QByteArray::Base64UrlEncoding))}};
    if (!mail.threadId.isEmpty()) body.set("threadId", mail.threadId);
    return Json(body).toUtf8();
}

MailResult afterFailure(const HttpFailure &failure) {
    const bool isRefused = failure.answer && failure.status() < 500;
    if (!isRefused && failure.mayHaveArrived) return {Sent::Maybe, mayBeSent};
    return {Sent::No, failure.json()[u"error"][u"message"].toString(failure.message())};
}

} // namespace

GmailApi::GmailApi(Needs given) : needs(std::move(given)), credentials(needs.credentials) {}

void GmailApi::close() {
    credentials.reset();
    ownAddress.clear();
}

bool GmailApi::hasExpired() const { return credentials && needs.clock->now().isAfter(credentials->expiry); }

Task<bool> GmailApi::isUsable() {
    if (hasExpired()) co_await renew().finish();
    co_return credentials.has_value();
}

Task<> GmailApi::renew() {
    if (!renewal || renewal->ready()) renewal = askForRenewal();
    const auto running = *renewal;
    co_await running;
}

Task<> GmailApi::askForRenewal() {
    if (!credentials) throw GmailSignInOver();
    std::string problem;
    try {
        const GmailCredentials fresh = co_await renewCredentials(needs.client, *credentials, needs.clock);
        if (credentials) credentials = fresh;
        co_return;
    } catch (const GmailSignInOver &) {
        close();
        needs.onSignInOver(*this);
        throw;
    } catch (const std::exception &failure) {
        problem = failure.what();
    }
    throw std::runtime_error("Gmail could not be reached: " + problem); // no HttpFailure: nothing has been sent yet
}

Task<HttpAnswer> GmailApi::send(HttpRequest request) {
    for (bool isRepeated = false;; isRepeated = true) {
        if (isRepeated || hasExpired()) co_await renew();
        if (!credentials) throw GmailSignInOver();
        if (request.stop.stop_requested()) throw std::runtime_error("Cancelled");
        setHeader(request.headers, "Authorization", "Bearer " + credentials->accessToken.toUtf8());
        try {
            co_return co_await http.send(request);
        } catch (const HttpFailure &failure) {
            if (isRepeated || failure.status() != 401) throw;
        }
    }
}

HttpRequest GmailApi::request(const QByteArray &path) const {
    return {.url = webAddress(needs.client.gmail, "/gmail/v1/users/me/" + path)};
}

Task<Json> GmailApi::ask(QString what, QByteArray path) {
    try {
        const HttpAnswer answer = co_await send(request(path));
        if (!answer.json.isMap()) throw std::runtime_error("Gmail's answer can't be understood");
        co_return answer.json;
    } catch (const std::exception &failure) {
        log("Error " + what + ": " + QString::fromUtf8(failure.what()));
        throw;
    }
}

Task<MailResult> GmailApi::sendEmail(OutgoingMail mail, std::stop_token stop) {
    MailResult result;
    try {
        const QByteArray boundary = "boundary_" + QByteArray::number(needs.clock->now().milliseconds());
        HttpRequest sending = request("messages/send");
        sending.method = "POST";
        sending.headers = {{"Content-Type", "application/json"}};
        sending.body = co_await onWorker([mail, boundary] { return requestBody(mail, boundary); });
        sending.mustNotArriveTwice = true;
        sending.longest = std::chrono::hours(1); // large files over a slow line
        sending.stop = stop;
        const HttpAnswer answer = co_await send(sending);
        result = answer.json[u"id"].isText() ? MailResult{Sent::Yes} : MailResult{Sent::Maybe, mayBeSent};
    } catch (const HttpFailure &failure) {
        result = afterFailure(failure);
    } catch (const std::exception &failure) {
        result.problem = QString::fromUtf8(failure.what());
    }
    log(result.sent == Sent::Yes ? "Email sent to " + mail.recipient
                                 : "Error sending email to " + mail.recipient + ": " + result.problem);
    co_return result;
}

Task<Json::List> GmailApi::listThreads(QString text) {
    const Json answer = co_await ask("listing threads", "threads" + query({{"maxResults", "50"}, {"q", text}}));
    co_return answer[u"threads"].list();
}

Task<Json> GmailApi::getThread(QString id) { return ask("getting thread " + id, "threads/" + segment(id)); }

Task<QByteArray> GmailApi::downloadAttachment(QString attachmentId, QString messageId) {
    const Json answer = co_await ask("downloading attachment " + attachmentId,
                                     "messages/" + segment(messageId) + "/attachments/" + segment(attachmentId));
    const QByteArray data = answer[u"data"].toString().toLatin1().replace('+', '-').replace('/', '_');
    if (data.isEmpty()) throw std::runtime_error("The mailbox has no content for this file");
    co_return QByteArray::fromBase64(data, QByteArray::Base64UrlEncoding);
}

Task<QString> GmailApi::emailAddress() {
    if (ownAddress.isEmpty()) ownAddress = (co_await ask("reading the profile", "profile"))[u"emailAddress"].toString();
    co_return ownAddress;
}
