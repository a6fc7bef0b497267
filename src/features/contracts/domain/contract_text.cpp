#include "features/contracts/domain/contract_text.h"

#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_text.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/domain/template_variables.h"

namespace {

// The editor shows placeholders bold and green; what takes their place is neither.
QString withoutHighlights(const QString &html) {
    return htmlOf(TemplateVariables(commonPlaceholders()).withoutHighlights(readStored(html)));
}

// A double click and "Bold" leave "[<strong>FEE</strong>]" behind. The formats come to stand around the placeholder.
QString withWholePlaceholders(const QString &html) {
    static const QString format = "(?:</?(?:a|b|strong|i|em|u|s|span|font)\\b[^<>]*>)";
    static const QRegularExpression formats(format), place("\\[(" + format + "*+)((?:[A-Z0-9_]|" + format + ")++)\\]");
    QString whole;
    qsizetype end = 0;
    for (const auto &match : place.globalMatch(html)) {
        QString key = match.captured(2), behind;
        for (const auto &each : formats.globalMatch(key)) behind += each.captured();
        whole +=
            html.mid(end, match.capturedStart() - end) + match.captured(1) + '[' + key.remove(formats) + ']' + behind;
        end = match.capturedEnd();
    }
    return whole + html.mid(end);
}

QString inHtml(const QString &value) { return value.toHtmlEscaped().replace('\n', "<br/>"); }

QString builtInText(const ContractTemplate &document) {
    static const QRegularExpression marks("^#{1,6} +|^\\*(?=\\w)|(?<=[.\\w])\\*$|\\*\\*",
                                          QRegularExpression::MultilineOption),
        gap("\\n{3,}");
    const QString stored = templateText(document.file);
    QString text = (stored.isEmpty() ? document.description : stored).trimmed();
    if (text.startsWith(document.name, Qt::CaseInsensitive)) text = text.mid(document.name.size());
    return text.remove(marks).replace(gap, "\n\n").trimmed(); // of light markdown
}

// The text of a contract as its editor shows it.
QString ownText(const QString &content) {
    const Delta delta = readStored(content);
    const QStringList marks = itemMarks(delta, "• ");
    QStringList lines;
    for (qsizetype i = 0; i < delta.size(); ++i)
        lines << QString(4 * delta[i].attributes.indent, ' ') + marks[i] + delta[i].text();
    return lines.join('\n').remove(QChar::ObjectReplacementCharacter).trimmed();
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
    for (const auto &match : place.globalMatch(withWholePlaceholders(text))) found << match.captured();
    found.removeDuplicates();
    return found;
}

QString filledContract(const QString &text, const JsonObject &values) {
    const bool isHtml = hasMarkup(text);
    const QString source = isHtml ? withoutHighlights(withWholePlaceholders(text)) : text;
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

QList<PreviewRun> previewOf(const ContractTemplate &document) {
    const QString text = document.isOwn() ? ownText(document.content) : builtInText(document);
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
