#include "features/contracts/domain/contract_text.h"

#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/domain/template_variables.h"

namespace {

// The editor shows placeholders bold and green; what takes their place is neither.
QString withoutHighlights(const QString &html) {
    return htmlOf(TemplateVariables(commonPlaceholders()).withoutHighlights(readStored(html)));
}

QString inHtml(const QString &value) { return value.toHtmlEscaped().replace('\n', "<br/>"); }

QString plainFrom(QString text) {
    static const QRegularExpression marks("^#{1,6} +|^\\*(?=\\w)|(?<=[.\\w])\\*$|\\*\\*",
                                          QRegularExpression::MultilineOption);
    text.remove(marks); // of light markdown
    if (!text.contains('<') || !text.contains('>')) return text;
    const auto ignoringCase = QRegularExpression::CaseInsensitiveOption;
    text.replace(QRegularExpression("<br\\s*/?>", ignoringCase), "\n");
    text.replace(QRegularExpression("</(p|div|h[1-6])>", ignoringCase), "\n\n");
    text.replace(QRegularExpression("</li>", ignoringCase), "\n");
    text.replace(QRegularExpression("<li(\\s[^>]*)?>", ignoringCase), "• ");
    return text.remove(QRegularExpression("<[^>]+>"));
}

QString character(const QRegularExpressionMatch &reference) {
    const bool isHex = !reference.captured(2).isEmpty();
    bool isNumber = false;
    const uint code = isHex ? reference.captured(2).toUInt(&isNumber, 16) : reference.captured(1).toUInt(&isNumber);
    const bool isCharacter = isNumber && code > 0 && code <= QChar::LastValidCodePoint && !QChar::isSurrogate(code);
    return isCharacter ? QString::fromUcs4(reinterpret_cast<const char32_t *>(&code), 1) : reference.captured();
}

QString decoded(QString text) {
    static const std::pair<const char *, const char *> names[] = {
        {"&apos;", "'"}, {"&quot;", "\""}, {"&lt;", "<"}, {"&gt;", ">"}, {"&nbsp;", " "}};
    for (const auto &[name, value] : names) text.replace(name, value);
    static const QRegularExpression number("&#(?:(\\d+)|x([0-9a-fA-F]+));");
    QString result;
    qsizetype end = 0;
    for (const auto &match : number.globalMatch(text)) {
        result += text.mid(end, match.capturedStart() - end) + character(match);
        end = match.capturedEnd();
    }
    result += text.mid(end);
    return result.replace("&amp;", "&"); // last, so that "&amp;lt;" becomes "&lt;"
}

QString inWords(const QString &placeholder) {
    QString words = placeholder;
    if (placeholder.startsWith("{{"))
        words = placeholder.mid(2, placeholder.size() - 4);
    else if (placeholder.startsWith("[[IF:"))
        words = "If " + placeholder.mid(5, placeholder.size() - 7);
    else
        words = placeholder == "[[ENDIF]]" ? "Endif" : placeholder.mid(1, placeholder.size() - 2);
    QStringList parts = words.replace('_', ' ').simplified().split(' ', Qt::SkipEmptyParts);
    for (QString &part : parts) part = part.left(1).toUpper() + part.mid(1).toLower();
    return parts.join(' ');
}

} // namespace

QStringList commonPlaceholders() {
    return {"[VENUE_NAME]", "[ARTIST_NAME]", "[SHOW_DATE]", "[BOOKING_AGENT_NAME]", "[PROMOTER_LEGAL_NAME]"};
}

QStringList placeholdersIn(const QString &text) {
    static const QRegularExpression place("\\[[A-Z0-9_]+\\]");
    QStringList found;
    for (const auto &match : place.globalMatch(text)) found << match.captured();
    found.removeDuplicates();
    return found;
}

QString filledContract(const QString &text, const JsonObject &values) {
    const bool isHtml = hasMarkup(text);
    const QString source = isHtml ? withoutHighlights(text) : text;
    static const QRegularExpression place("\\[([^\\[\\]]+)\\]");
    QString filled;
    qsizetype end = 0;
    for (const auto &match : place.globalMatch(source)) {
        if (!values.contains(match.captured(1))) continue;
        const QString value = values[match.captured(1)].text();
        filled += source.mid(end, match.capturedStart() - end) + (isHtml ? inHtml(value) : value);
        end = match.capturedEnd();
    }
    return filled + source.mid(end);
}

QList<PreviewRun> previewOf(const QString &source, const QString &name) {
    QString text = source.trimmed();
    if (!name.isEmpty() && text.startsWith(name, Qt::CaseInsensitive)) text = text.mid(name.size()).trimmed();
    text = decoded(plainFrom(text)).replace(QRegularExpression("\\n{3,}"), "\n\n").trimmed();

    static const QRegularExpression place(
        "\\{\\{[^}]+\\}\\}|\\[\\[IF:[^\\]]+\\]\\]|\\[\\[ENDIF\\]\\]|\\[[A-Za-z0-9_]+\\]");
    QList<PreviewRun> runs;
    const auto add = [&runs](const QString &part, bool isPlaceholder) {
        if (!part.isEmpty()) runs.append({part, isPlaceholder});
    };
    qsizetype end = 0;
    for (const auto &match : place.globalMatch(text)) {
        add(text.mid(end, match.capturedStart() - end), false);
        add(inWords(match.captured()), true);
        end = match.capturedEnd();
    }
    add(text.mid(end), false);
    return runs;
}
