#include "core/widgets/cursor_place.h"

#include <algorithm>

int placeIn(const QString &now, const QString &before, int cursor) {
    const qsizetype same = std::ranges::mismatch(now, before).in1 - now.begin();
    if (cursor <= same) return cursor;
    const qsizetype start = before.lastIndexOf('\n', cursor - 1) + 1;
    const QString rest = before.mid(start), line = rest.section('\n', 0, 0);
    const bool isByEnd = line.isEmpty() || now.endsWith(rest);
    const qsizetype there = isByEnd ? -1 : now.indexOf(line, std::max<qsizetype>(0, same - line.size()));
    return int(there < 0 ? std::max(same, now.size() - before.size() + cursor) : there + cursor - start);
}
