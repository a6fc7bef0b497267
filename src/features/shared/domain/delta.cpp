#include "features/shared/domain/delta.h"

void DeltaLine::append(const QString &text, const TextAttributes &attributes) {
    if (text.isEmpty()) return;
    if (!inserts.isEmpty() && inserts.last().attributes == attributes)
        inserts.last().text += text;
    else
        inserts.append({text, attributes});
}

QString DeltaLine::text() const {
    QString text;
    for (const DeltaInsert &insert : inserts) text += insert.text;
    return text;
}

bool isEmpty(const Delta &delta) {
    if (delta.size() > 1) return false;
    return delta.isEmpty() || (delta.first().inserts.isEmpty() && delta.first().attributes.kind == LineKind::Paragraph);
}
