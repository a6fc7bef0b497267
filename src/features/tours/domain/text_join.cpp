#include "features/tours/domain/text_join.h"

#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/domain/document_text.h"

#include <QHash>
#include <QSet>

namespace {

// Beyond this many pairs of lines a changed part counts as written anew.
constexpr qsizetype mostPairs = 4'000'000;

QStringList linesOf(const QString &text) { return text.isEmpty() ? QStringList() : text.split('\n'); }

// For each line of a side the place of the common line that it is, else -1.
QList<qsizetype> placesIn(const QStringList &common, const QStringList &side) {
    QList<qsizetype> places(side.size(), -1);
    qsizetype first = 0, commonEnd = common.size(), sideEnd = side.size();
    for (; first < std::min(commonEnd, sideEnd) && common[first] == side[first]; ++first) places[first] = first;
    for (; std::min(commonEnd, sideEnd) > first && common[commonEnd - 1] == side[sideEnd - 1]; --commonEnd, --sideEnd)
        places[sideEnd - 1] = commonEnd - 1;

    const qsizetype rows = commonEnd - first, columns = sideEnd - first;
    if (rows == 0 || columns == 0 || rows > mostPairs / columns) return places;
    QList<int> longest((rows + 1) * (columns + 1)); // common sequence of what follows
    const auto at = [&](qsizetype row, qsizetype column) -> int & { return longest[row * (columns + 1) + column]; };
    for (qsizetype row = rows - 1; row >= 0; --row)
        for (qsizetype column = columns - 1; column >= 0; --column)
            at(row, column) = common[first + row] == side[first + column]
                                  ? at(row + 1, column + 1) + 1
                                  : std::max(at(row + 1, column), at(row, column + 1));
    for (qsizetype row = 0, column = 0; row < rows && column < columns;) {
        if (common[first + row] == side[first + column])
            places[first + column++] = first + row++;
        else if (at(row + 1, column) >= at(row, column + 1))
            ++row;
        else
            ++column;
    }
    return places;
}

struct NewLine {
    QString text;
    qsizetype after = 0; // so many of the common lines that both keep
    qsizetype place = 0; // between its neighbours among all common lines
};

QList<NewLine> newLines(const QStringList &side, const QList<qsizetype> &places, const QList<qsizetype> &kept,
                        qsizetype end) {
    QList<NewLine> found;
    qsizetype last = -1, after = 0;
    for (qsizetype i = 0; i < side.size(); ++i) {
        if (places[i] < 0) {
            found.append({side[i], after, last});
            continue;
        }
        last = places[i];
        after += after < kept.size() && kept[after] == last;
    }
    auto line = found.rbegin();
    for (qsizetype i = side.size() - 1; i >= 0; --i)
        if (places[i] < 0)
            (line++)->place += end;
        else
            end = places[i];
    return found;
}

bool isWithin(const QList<NewLine> &some, const QList<NewLine> &all) { // in this order
    qsizetype found = 0;
    for (const NewLine &line : all) found += found < some.size() && line.text == some[found].text;
    return found == some.size();
}

// What stands between two lines that both keep.
QList<NewLine> both(const QList<NewLine> &mine, const QList<NewLine> &theirs) {
    if (isWithin(mine, theirs)) return theirs;
    if (isWithin(theirs, mine)) return mine;
    const bool isMineFirst = std::ranges::lexicographical_compare(mine, theirs, {}, &NewLine::text, &NewLine::text);
    const QList<NewLine> &first = isMineFirst ? mine : theirs;
    QList<NewLine> second = isMineFirst ? theirs : mine, joined;
    QSet<QString> known;
    for (const NewLine &line : first)
        if (!line.text.trimmed().isEmpty()) known.insert(line.text);
    second.removeIf([&known](const NewLine &line) { return known.contains(line.text); });
    std::ranges::merge(first, second, std::back_inserter(joined), {}, &NewLine::place, &NewLine::place);
    return joined;
}

QList<NewLine> takeFirst(QList<NewLine> &lines, qsizetype after) {
    const auto end = std::ranges::find_if(lines, [after](const NewLine &line) { return line.after != after; });
    const QList<NewLine> taken(lines.begin(), end);
    lines.erase(lines.begin(), end);
    return taken;
}

} // namespace

QString joinedText(const QString &common, const QString &mine, const QString &theirs) {
    const QStringList lines = linesOf(common), here = linesOf(mine), there = linesOf(theirs);
    const QList<qsizetype> placesHere = placesIn(lines, here), placesThere = placesIn(lines, there);
    const QSet<qsizetype> keptThere(placesThere.begin(), placesThere.end());
    QList<qsizetype> kept = placesHere;
    kept.removeIf([&keptThere](qsizetype place) { return place < 0 || !keptThere.contains(place); });
    QList<NewLine> newHere = newLines(here, placesHere, kept, lines.size()),
                   newThere = newLines(there, placesThere, kept, lines.size());
    QStringList joined;
    for (qsizetype after = 0; after <= kept.size(); ++after) {
        if (after > 0) joined << lines[kept[after - 1]];
        for (const NewLine &line : both(takeFirst(newHere, after), takeFirst(newThere, after))) joined << line.text;
    }
    return joined.join('\n');
}

QString joinedTyping(const QString &found, const QString &typed, const QString &stored) {
    if (stored == found || hasMarkup(typed) || hasMarkup(stored)) return typed;
    return joinedText(found, typed, stored);
}

QString joinedDocument(const QString &common, const QString &mine, const QString &theirs) {
    if (!hasParagraphElement(mine) && !hasParagraphElement(theirs)) return joinedText(common, mine, theirs);
    QHash<QString, DeltaLine> lines; // by their HTML
    const auto linesOf = [&lines](const QString &text) {
        QStringList html;
        for (const DeltaLine &line : readDocument(text)) {
            html << htmlOf({line}).remove('\n');
            lines.insert(html.last(), line);
        }
        return html.join('\n');
    };
    const QString joined = joinedText(linesOf(common), linesOf(mine), linesOf(theirs));
    Delta delta;
    for (const QString &line : joined.split('\n')) delta << lines.value(line);
    return htmlOf(delta);
}
