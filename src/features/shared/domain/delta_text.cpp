#include "features/shared/domain/delta_text.h"

#include "features/shared/domain/delta_reader.h"

#include <QRegularExpression>

namespace {

QString withoutScheme(QString address) {
    static const QRegularExpression scheme("^(https?://(www\\.)?|mailto:)"), end("/$");
    return address.trimmed().remove(scheme).remove(end);
}

// Pictures with links are the icons below a signature.
bool leadsElsewhere(const QString &text, const QString &link) {
    const QString shown = withoutScheme(QString(text).remove(QChar::ObjectReplacementCharacter));
    const bool isAddress = link.startsWith("http") || link.startsWith("mailto:");
    return isAddress && !shown.isEmpty() && shown.compare(withoutScheme(link), Qt::CaseInsensitive) != 0;
}

QString textOf(const DeltaLine &line) {
    QString text, linked;
    for (qsizetype i = 0; i < line.inserts.size(); ++i) {
        const auto &[part, attributes] = line.inserts[i];
        text += part;
        linked += part;
        if (i + 1 < line.inserts.size() && line.inserts[i + 1].attributes.link == attributes.link) continue;
        if (leadsElsewhere(std::exchange(linked, {}), attributes.link)) text += " (" + attributes.link + ')';
    }
    return text.remove(QChar::ObjectReplacementCharacter).replace(QChar::LineSeparator, '\n').replace(QChar::Nbsp, ' ');
}

} // namespace

QStringList itemMarks(const Delta &delta, const QString &bullet) {
    QStringList marks;
    QList<std::pair<LineKind, int>> items; // above, by their depth
    for (const DeltaLine &line : delta) {
        const auto &[kind, level, indent, align] = line.attributes;
        if (!line.attributes.isItem()) {
            items.clear();
            marks << QString();
            continue;
        }
        items.resize(indent + 1);
        if (items[indent].first != kind) items[indent] = {kind, 0};
        const int number = ++items[indent].second;
        marks << (kind == LineKind::NumberedItem ? QString::number(number) + ". " : bullet);
    }
    return marks;
}

QString plainText(const Delta &delta) {
    const QStringList marks = itemMarks(delta, "- ");
    QStringList lines;
    for (qsizetype i = 0; i < delta.size(); ++i) {
        const LineAttributes &attributes = delta[i].attributes;
        const QString room = attributes.isItem() ? QString(2 * attributes.indent, ' ') : QString();
        lines << (attributes.kind == LineKind::Quote ? "> " : room + marks[i]) + textOf(delta[i]);
    }
    return lines.join('\n').trimmed();
}

QString stripHtml(const QString &text) { return hasMarkup(text) ? plainText(readStored(text)) : text; }
