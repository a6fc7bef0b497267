#include "core/services/mail_writing.h"

#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"

#include <QMimeDatabase>
#include <QRegularExpression>
#include <QUrl>

namespace {

const QByteArray lineEnd = "\r\n";
constexpr int longestLine = 76, longestHeader = 900;

bool isAscii(const QString &text) {
    return std::ranges::all_of(text, [](QChar c) { return c.unicode() < 128; });
}

// What comes from outside adds no headers.
QString oneLine(QString value) {
    static const QRegularExpression breaks("[\\r\\n\\x{0}]");
    return value.remove(breaks);
}

QByteArray encodedWords(const QString &text) {
    constexpr qsizetype longest = 39; // bytes, with which the line that begins with "Subject: " is not too long
    QByteArrayList words(1);
    for (qsizetype i = 0, size; i < text.size(); i += size) {
        size = text[i].isHighSurrogate() ? 2 : 1;
        const QByteArray character = text.mid(i, size).toUtf8();
        if (words.last().size() + character.size() > longest) words.append(QByteArray());
        words.last() += character;
    }
    for (QByteArray &word : words) word = "=?UTF-8?B?" + word.toBase64() + "?=";
    return words.join(lineEnd + ' ');
}

QByteArray headerText(const QString &text) {
    const QString value = oneLine(text);
    const bool isPlain = isAscii(value) && !value.contains("=?") && value.size() <= longestHeader;
    return isPlain ? value.toLatin1() : encodedWords(value);
}

// An address itself is never encoded, only the name before it.
QByteArray recipientText(const QString &recipient) {
    const QString value = oneLine(recipient);
    const qsizetype address = std::max<qsizetype>(0, value.lastIndexOf('<'));
    const QString name = value.left(address).trimmed();
    return name.isEmpty() ? value.toUtf8() : headerText(name) + ' ' + value.mid(address).toUtf8();
}

QByteArray parameter(const QByteArray &name, const QString &value) {
    const QString text = oneLine(value);
    if (!isAscii(text)) return ";\r\n " + name + "*=UTF-8''" + QUrl::toPercentEncoding(text);
    return ";\r\n " + name + "=\"" + QString(text).replace('\\', "\\\\").replace('"', "\\\"").toLatin1() + '"';
}

QByteArray typeOf(const MailFile &file) {
    const QString type = QMimeDatabase().mimeTypeForFile(file.name, QMimeDatabase::MatchExtension).name();
    const bool isMail = type.startsWith("message/") || type.startsWith("multipart/"); // may not travel as base64
    const bool isText = type.startsWith("text/");
    const bool isInUnknownLetters = isText && !file.content.isValidUtf8(); // a mail program would show others
    if (isMail || isInUnknownLetters) return "application/octet-stream";
    return type.toLatin1() + (isText ? parameter("charset", "utf-8") : QByteArray());
}

QString htmlBody(const QString &body) {
    if (hasMarkup(body)) return body;
    QStringList lines = QString(body).remove('\r').split('\n');
    for (QString &line : lines) line = escapedText(line);
    return lines.join("<br/>");
}

QByteArray quotedPrintable(const QString &text) {
    const QByteArray bytes = QString(text).replace("\r\n", "\n").toUtf8();
    QByteArray lines;
    qsizetype column = 0;
    for (qsizetype i = 0; i < bytes.size(); ++i) {
        const char c = bytes[i];
        if (c == '\n') {
            lines += lineEnd;
            column = 0;
            continue;
        }
        const bool isLast = i + 1 == bytes.size() || bytes[i + 1] == '\n';
        const bool isPlain = (c > ' ' && c <= '~' && c != '=') || (c == ' ' && !isLast);
        const QByteArray written = isPlain ? QByteArray(1, c) : '=' + QByteArray(1, c).toHex().toUpper();
        if (column + written.size() >= longestLine) {
            lines += '=' + lineEnd;
            column = 0;
        }
        lines += written;
        column += written.size();
    }
    return lines;
}

QByteArray textPart(const QString &body) {
    return "Content-Type: text/html; charset=utf-8\r\nContent-Transfer-Encoding: quoted-printable\r\n\r\n" +
           quotedPrintable(htmlBody(body));
}

QByteArray filePart(const MailFile &file) {
    QByteArray part = "Content-Type: " + typeOf(file) + parameter("name", file.name) +
                      "\r\nContent-Disposition: attachment" + parameter("filename", file.name) +
                      "\r\nContent-Transfer-Encoding: base64\r\n\r\n";
    const QByteArray content = file.content.toBase64();
    part.reserve(part.size() + content.size() + content.size() / longestLine * 2 + 2);
    for (qsizetype i = 0; i < content.size(); i += longestLine)
        part += (i > 0 ? lineEnd : QByteArray()) + content.mid(i, longestLine);
    return part;
}

} // namespace

QByteArray mimeMessage(const OutgoingMail &mail, const QList<MailFile> &files, const QByteArray &boundary) {
    QByteArray message = "To: " + recipientText(mail.recipient) + "\r\nSubject: " + headerText(mail.subject) + lineEnd;
    if (const QByteArray answered = headerText(mail.inReplyTo); !answered.isEmpty())
        message += "In-Reply-To: " + answered + "\r\nReferences: " + answered + lineEnd;
    message += "MIME-Version: 1.0\r\n";
    if (files.isEmpty()) return message + textPart(mail.body);

    const QByteArray separator = "\r\n--" + boundary;
    message += "Content-Type: multipart/mixed; boundary=\"" + boundary + "\"\r\n" + separator + lineEnd;
    message += textPart(mail.body);
    for (const MailFile &file : files) message += separator + lineEnd + filePart(file);
    return message + separator + "--\r\n";
}
