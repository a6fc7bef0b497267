#include "features/research/domain/page_text.h"

#include "core/values/html_document.h"

#include <QStringDecoder>
#include <QUrl>

namespace {

constexpr qsizetype longestBase = 2000;  // one of megabytes would be in front of each link
constexpr qsizetype farthestName = 4096; // where a page may still name its encoding

std::optional<QString> decoded(const QByteArray &body, const QByteArray &encoding) {
    QStringDecoder decoder(encoding.constData());
    if (!decoder.isValid()) return {};
    return QString(decoder(body));
}

QByteArray encodingIn(const QByteArray &text, const char *pattern) {
    const QRegularExpression charset(pattern, QRegularExpression::CaseInsensitiveOption);
    return charset.match(QString::fromLatin1(text)).captured(1).toLatin1();
}

} // namespace

QRegularExpression pagePattern(const char *pattern, QRegularExpression::PatternOptions options) {
    QString text;
    bool inClass = false;
    for (const char *c = pattern; *c; ++c) {
        if (*c == '\\' && c[1] == 's') {
            text += inClass ? "\\s\\h\\v" : "[\\s\\h\\v]";
            ++c;
            continue;
        }
        if (*c == '[') inClass = true;
        if (*c == ']') inClass = false;
        text += *c;
        if (*c == '\\' && c[1]) text += *++c;
    }
    return QRegularExpression(text, options);
}

bool mayBeBotCheck(const QString &html) { return html.contains("Robot Check") || html.contains("CAPTCHA"); }

QString resolveUrl(const QString &baseUrl, const QString &link) {
    if (link.startsWith("http") || link.startsWith("data:")) return link;
    const QUrl base(baseUrl), relative(link);
    return base.isValid() && relative.isValid() ? base.resolved(relative).toString(QUrl::FullyEncoded) : link;
}

QString baseOf(const HtmlDocument &page, const QString &url) {
    const QString own = page.first("base[href]").attribute("href");
    return own.isNull() || own.size() > longestBase ? url : resolveUrl(url, own);
}

QString decodePage(const QByteArray &body, const QByteArray &contentType) {
    for (const QByteArray &encoding :
         {encodingIn(contentType, "charset\\s*=\\s*[\"']?([\\w.:-]+)"),
          encodingIn(body.first(std::min(body.size(), farthestName)), "<meta[^>]*charset\\s*=\\s*[\"']?([\\w.:-]+)")})
        if (const auto text = encoding.isEmpty() ? std::nullopt : decoded(body, encoding)) return *text;
    return body.isValidUtf8() ? QString::fromUtf8(body) : QString::fromLatin1(body);
}
