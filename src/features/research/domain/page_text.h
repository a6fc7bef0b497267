#pragma once
// Rules that all readers of public pages share.
#include <QByteArray>
#include <QRegularExpression>

class HtmlDocument;

// A pattern whose \s also matches the no-break and other blanks that pages are full of. \b, \d and \w know ASCII only.
//     static const QRegularExpression number = pagePattern("^\\d+\\s");
QRegularExpression pagePattern(const char *pattern, QRegularExpression::PatternOptions options = {});

// Whether the page speaks of a bot check. Contact pages do so as well: only when nothing else is found on it does the
// check stand in place of the page, and then the page is missing, not empty.
bool mayBeBotCheck(const QString &html);

// Where a link leads that stands on the page at this address.
QString resolveUrl(const QString &baseUrl, const QString &link);

// Where the links of a page begin. Its own address differs from the one that was asked for after a redirect.
QString baseOf(const HtmlDocument &page, const QString &url);

// A page as its site sent it, in the encoding that its header or else the page itself names.
QString decodePage(const QByteArray &body, const QByteArray &contentType);
