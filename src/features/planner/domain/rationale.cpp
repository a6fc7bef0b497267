#include "features/planner/domain/rationale.h"

#include <QStringList>

Rationale shownRationale(const QString &text, bool isExpanded) {
    constexpr auto gap = "\n\n";
    constexpr int shortened = 2;
    QStringList paragraphs = text.split(gap);
    paragraphs.removeIf([](const QString &paragraph) { return paragraph.trimmed().isEmpty(); });
    const bool isLong = paragraphs.size() > shortened;
    return {isLong && !isExpanded ? paragraphs.mid(0, shortened).join(gap) : text, isLong};
}
