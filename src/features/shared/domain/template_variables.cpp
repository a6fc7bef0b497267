#include "features/shared/domain/template_variables.h"

namespace {

DeltaLine part(const DeltaLine &line, qsizetype start, qsizetype length) {
    DeltaLine part{{}, line.attributes};
    for (const DeltaInsert &insert : line.inserts) {
        const qsizetype from = std::max<qsizetype>(start, 0), to = std::min(start + length, insert.text.size());
        if (from < to) part.append(insert.text.mid(from, to - from), insert.attributes);
        start -= insert.text.size();
    }
    return part;
}

template<class Change>
DeltaLine changed(const DeltaLine &line, const QList<TemplateVariables::Range> &ranges, Change change) {
    DeltaLine result{{}, line.attributes};
    const auto append = [&](const DeltaLine &part) {
        for (const DeltaInsert &insert : part.inserts) result.append(insert.text, insert.attributes);
    };
    qsizetype at = 0;
    for (const auto &[start, length] : ranges) {
        append(part(line, at, start - at));
        append(change(part(line, start, length), {start, length}));
        at = start + length;
    }
    append(part(line, at, line.text().size() - at));
    return result;
}

// Bold and colour where they are the same on both sides: the name's own ones are hidden by the highlight.
TextAttributes formatAround(const DeltaLine &line, TemplateVariables::Range range) {
    QList<TextAttributes> sides;
    for (const qsizetype neighbour : {range.start - 1, range.start + range.length})
        for (const DeltaInsert &insert : part(line, neighbour, 1).inserts) sides.append(insert.attributes);
    if (sides.isEmpty() || sides.first().color == TemplateVariables::tagColor()) return {};
    return {.bold = sides.first().bold && sides.last().bold,
            .color = sides.first().color == sides.last().color ? sides.first().color : QString()};
}

} // namespace

TemplateVariables::TemplateVariables(QStringList names) {
    names.removeAll(QString());
    if (names.isEmpty()) return;
    std::sort(names.begin(), names.end(), [](const QString &a, const QString &b) { return a.size() > b.size(); });
    for (QString &name : names) name = QRegularExpression::escape(name);
    tagPattern.setPattern(names.join('|'));
    tagPattern.optimize();
}

QList<TemplateVariables::Range> TemplateVariables::in(const QString &text) const {
    QList<Range> ranges;
    if (tagPattern.pattern().isEmpty()) return ranges;
    for (auto matches = tagPattern.globalMatch(text); matches.hasNext();) {
        const auto match = matches.next();
        ranges.append({match.capturedStart(), match.capturedLength()});
    }
    return ranges;
}

// A name of which only one half was formatted becomes whole, so that it can be found and replaced in the HTML.
Delta TemplateVariables::highlightTagsInDelta(Delta delta) const {
    for (DeltaLine &line : delta)
        if (const auto ranges = in(line.text()); !ranges.isEmpty())
            line = changed(line, ranges, [](const DeltaLine &name, Range) {
                TextAttributes attributes = name.inserts.first().attributes;
                attributes.bold = true;
                attributes.color = tagColor();
                return DeltaLine{{{name.text(), attributes}}, {}};
            });
    return delta;
}

Delta TemplateVariables::withoutHighlights(Delta delta) const {
    for (DeltaLine &line : delta)
        if (const auto ranges = in(line.text()); !ranges.isEmpty())
            line = changed(line, ranges, [&](DeltaLine name, Range range) {
                const TextAttributes around = formatAround(line, range);
                for (DeltaInsert &insert : name.inserts) {
                    insert.attributes.bold = around.bold;
                    insert.attributes.color = around.color;
                }
                return name;
            });
    return delta;
}
