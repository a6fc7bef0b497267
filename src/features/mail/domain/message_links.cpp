#include "features/mail/domain/message_links.h"

#include <QRegularExpression>
#include <QUrl>

namespace {

// What ends the sentence belongs to no address.
qsizetype lengthOfAddress(QStringView found) {
    qsizetype unopened = found.count(u')') - found.count(u'(');
    for (; !found.isEmpty(); found.chop(1)) {
        const QChar last = found.back();
        if (last == ')' ? unopened-- <= 0 : !QStringView(u".,:?!&").contains(last)) break;
    }
    return found.size();
}

QString addressOf(const QString &link) {
    if (link.startsWith("http://", Qt::CaseInsensitive) || link.startsWith("https://", Qt::CaseInsensitive))
        return link;
    const QString domain = QUrl::toAce(link.section('/', 0, 0).section('@', 1)); // mail needs it in plain letters
    return domain.isEmpty() ? "https://" + link : "mailto:" + link.section('@', 0, 0) + '@' + domain;
}

} // namespace

QList<MessagePiece> withLinks(const QString &text) {
    static const QRegularExpression link(
        "https?://[^\\s<>\"]+|"
        "(?<![-\\p{Latin}0-9@%._+~#=])[-\\p{Latin}0-9@%._+~#=]{1,256}\\.[a-z]{2,24}\\b[-a-z0-9()@:%_+.~#?&/=]*",
        QRegularExpression::CaseInsensitiveOption);
    QList<MessagePiece> pieces;
    qsizetype end = 0;
    for (const auto &match : link.globalMatch(text)) {
        const QString found = text.mid(match.capturedStart(), lengthOfAddress(match.capturedView()));
        if (match.capturedStart() > end) pieces.append({text.mid(end, match.capturedStart() - end)});
        pieces.append({found, addressOf(found)});
        end = match.capturedStart() + found.size();
    }
    if (end < text.size()) pieces.append({text.mid(end)});
    return pieces;
}
