#include "local_service/handlers.h"
#include "local_service/installation_settings.h"
#include "local_service/sample_accounts.h"

#include "core/values/ids.h"

#include <QDateTime>
#include <QRegularExpression>
#include <QUrlQuery>

namespace local_service {

namespace {

constexpr auto base64Url = QByteArray::Base64UrlEncoding;

Reply refusedToken(const char *why) {
    return {JsonObject{{"error", "invalid_grant"}, {"error_description", why}}, 400};
}

bool signedIn(const Call &call) { return call.request.header("Authorization").startsWith("Bearer mail-"); }
Reply notSignedIn() {
    return {JsonObject{{"error",
                        JsonObject{{"code", 401}, {"message", "Invalid Credentials"}, {"status", "UNAUTHENTICATED"}}}},
            401};
}

QString headerOf(const QByteArray &head, const char *name) {
    const QRegularExpression line('^' + QString(name) + ": *(.*?)\\r?$",
                                  QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    return line.match(QString::fromUtf8(head)).captured(1);
}

// The parts between the boundaries; one without boundaries is its own only part.
void readParts(Mail &mail) {
    const auto end = mail.raw.indexOf("\r\n\r\n");
    const QByteArray head = mail.raw.first(end), body = mail.raw.mid(end + 4);
    const QString boundary = QRegularExpression("boundary=\"(.+?)\"").match(QString::fromUtf8(head)).captured(1);
    if (boundary.isEmpty()) {
        mail.html = body;
        return;
    }
    const QByteArray separator = "--" + boundary.toUtf8();
    for (auto from = body.indexOf(separator); from >= 0;) {
        const auto start = from + separator.size() + 2, next = body.indexOf(separator, start),
                   split = body.indexOf("\r\n\r\n", start);
        if (next < 0 || split < 0) break;
        const QByteArray partHead = body.mid(start, split - start),
                         content = body.mid(split + 4, next - split - 4).trimmed();
        const QString name = QRegularExpression("filename=\"(.*?)\"").match(QString::fromUtf8(partHead)).captured(1);
        if (name.isEmpty())
            mail.html = content;
        else
            mail.attachments << Attachment{name, headerOf(partHead, "Content-Type").section(';', 0, 0),
                                           QByteArray::fromBase64(content)};
        from = next;
    }
}

Json described(const Mail &mail) {
    const auto header = [](const char *name, const QString &value) {
        return Json(JsonObject{{"name", name}, {"value", value}});
    };
    const QString date = QDateTime::fromMSecsSinceEpoch(mail.sentAt, Qt::UTC).toString(Qt::RFC2822Date);
    const Json::List headers{header("From", mail.from), header("To", mail.to), header("Subject", mail.subject),
                             header("Date", date), header("Message-ID", "<" + mail.id + "@mail.example>")};
    Json::List parts{JsonObject{{"partId", "0"},
                                {"mimeType", "text/html"},
                                {"filename", ""},
                                {"body", JsonObject{{"data", QString::fromLatin1(mail.html.toBase64(base64Url))}}}}};
    for (int i = 0; i < mail.attachments.size(); ++i)
        parts << JsonObject{
            {"partId", QString::number(i + 1)},
            {"mimeType", mail.attachments[i].type},
            {"filename", mail.attachments[i].name},
            {"body", JsonObject{{"attachmentId", QString::number(i)}, {"size", mail.attachments[i].content.size()}}}};
    return JsonObject{
        {"id", mail.id},
        {"threadId", mail.thread},
        {"snippet", QString::fromUtf8(mail.html).remove(QRegularExpression("<[^>]*>")).simplified().left(120)},
        {"internalDate", QString::number(mail.sentAt)},
        {"payload", JsonObject{{"mimeType", "multipart/mixed"}, {"headers", headers}, {"parts", parts}}}};
}

// Understands what the application asks: addresses to or from which a message went, and words that its subject lacks.
bool matches(const Mail &mail, const QString &query) {
    static const QRegularExpression address("(?:from|to):([^\\s()]+@[^\\s()]+)"), unwanted("-subject:\"?([^\\s\"]+)");
    for (auto i = unwanted.globalMatch(query); i.hasNext();)
        if (mail.subject.contains(i.next().captured(1), Qt::CaseInsensitive)) return false;
    bool any = false;
    for (auto i = address.globalMatch(query); i.hasNext(); any = true) {
        const QString asked = i.next().captured(1);
        if (mail.from.contains(asked, Qt::CaseInsensitive) || mail.to.contains(asked, Qt::CaseInsensitive)) return true;
    }
    return !any;
}

} // namespace

// The owner agrees at once: the browser is sent back with a code.
Reply consentToMail(Call &call) {
    const QString code = randomUuid();
    call.state.mailCodes.insert(code, call.request.query("code_challenge"));
    Reply reply("", "text/html", 302);
    reply.location = call.request.query("redirect_uri").toUtf8() + "?code=" + code.toLatin1();
    return reply;
}

Reply mailToken(Call &call) {
    const QUrlQuery form(QString::fromLatin1(QByteArray(call.request.body).replace('+', "%20")));
    const auto field = [&](const char *name) { return form.queryItemValue(name, QUrl::FullyDecoded); };
    if (field("client_id") != mailClientId || field("client_secret") != mailClientSecret)
        return refusedToken("Unknown client");
    JsonObject answer{{"access_token", "mail-" + randomUuid()}, {"expires_in", 3599}, {"token_type", "Bearer"}};
    if (field("grant_type") == "refresh_token")
        return field("refresh_token").startsWith("renew-") ? Reply(answer) : refusedToken("Bad refresh token");
    const QString code = field("code");
    if (!call.state.mailCodes.contains(code) || call.state.mailCodes.take(code) != field("code_verifier"))
        return refusedToken("Bad code");
    answer.set("refresh_token", "renew-" + randomUuid());
    return answer;
}

Reply mailProfile(Call &call) {
    if (!signedIn(call)) return notSignedIn();
    return JsonObject{{"emailAddress", ownerEmail}, {"messagesTotal", call.state.mails.size()}};
}

Reply listThreads(Call &call) {
    if (!signedIn(call)) return notSignedIn();
    const QString query = call.request.query("q");
    const int most = std::max(1, call.request.query("maxResults").toInt());
    QStringList known;
    Json::List threads;
    for (auto mail = call.state.mails.crbegin(); mail != call.state.mails.crend() && threads.size() < most; ++mail) {
        if (known.contains(mail->thread) || !matches(*mail, query)) continue;
        known << mail->thread;
        threads << JsonObject{{"id", mail->thread}, {"snippet", described(*mail)[u"snippet"]}};
    }
    if (threads.isEmpty()) return JsonObject{{"resultSizeEstimate", 0}};
    return JsonObject{{"threads", threads}, {"resultSizeEstimate", threads.size()}};
}

Reply readThread(Call &call) {
    if (!signedIn(call)) return notSignedIn();
    Json::List messages;
    for (const auto &mail : call.state.mails)
        if (mail.thread == call.part(0)) messages << described(mail);
    if (messages.isEmpty()) return notFound("thread");
    return JsonObject{{"id", call.part(0)}, {"snippet", messages.last()[u"snippet"]}, {"messages", messages}};
}

Reply sendMail(Call &call) {
    if (!signedIn(call)) return notSignedIn();
    const Json sent = call.request.json();
    Mail mail;
    mail.raw = QByteArray::fromBase64(sent[u"raw"].toString().toLatin1(), base64Url);
    if (!mail.raw.contains("\r\n\r\n"))
        return {JsonObject{{"error", JsonObject{{"code", 400}, {"message", "Recipient address required"}}}}, 400};
    const QByteArray head = mail.raw.first(mail.raw.indexOf("\r\n\r\n"));
    mail.id = randomUuid().remove('-').left(16);
    mail.thread = sent[u"threadId"].toString(mail.id);
    mail.from = ownerEmail;
    mail.to = headerOf(head, "To");
    mail.subject = headerOf(head, "Subject");
    mail.sentAt = QDateTime::currentMSecsSinceEpoch();
    readParts(mail);
    call.state.mails << mail;
    return JsonObject{{"id", mail.id}, {"threadId", mail.thread}, {"labelIds", QStringList("SENT")}};
}

Reply readAttachment(Call &call) {
    if (!signedIn(call)) return notSignedIn();
    for (const auto &mail : call.state.mails)
        if (const int i = call.part(1).toInt(); mail.id == call.part(0) && i < mail.attachments.size())
            return JsonObject{{"size", mail.attachments[i].content.size()},
                              {"data", QString::fromLatin1(mail.attachments[i].content.toBase64(base64Url))}};
    return notFound("attachment");
}

} // namespace local_service
