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

QString plainText(const Delta &delta) {
    QStringList lines;
    QList<std::pair<LineKind, int>> items; // above, by their depth
    for (const DeltaLine &line : delta) {
        const auto &[kind, level, indent, align] = line.attributes;
        QString mark = kind == LineKind::Quote ? "> " : "";
        if (line.attributes.isItem()) {
            items.resize(indent + 1);
            if (items[indent].first != kind) items[indent] = {kind, 0};
            const QString number = QString::number(++items[indent].second) + ". ";
            mark = QString(2 * indent, ' ') + (kind == LineKind::NumberedItem ? number : "- ");
        } else {
            items.clear();
        }
        lines << mark + textOf(line);
    }
    return lines.join('\n').trimmed();
}

QString stripHtml(const QString &text) { return hasMarkup(text) ? plainText(readStored(text)) : text; }
