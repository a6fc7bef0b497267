#pragma once
// The names that a template is filled in at, written as plain words: "Contact Name". The stored HTML has them bold and
// green.
#include "features/shared/domain/delta.h"

#include <QRegularExpression>

class TemplateVariables {
public:
    struct Range {
        qsizetype start, length;
        bool operator==(const Range &) const = default;
    };

    static QString tagColor() { return "#6CC590"; }
    explicit TemplateVariables(QStringList names);
    QList<Range> in(const QString &text) const; // of two that start at one place, the longer
    Delta highlightTagsInDelta(Delta delta) const;
    Delta withoutHighlights(Delta delta) const; // the writer's own formats alone

private:
    QRegularExpression tagPattern;
};
