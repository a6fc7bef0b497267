#pragma once
// Joins a record by its keys: what only one side changed counts. Each kind of record says which of its keys belong
// together, and which have a join of their own.
#include "features/tours/domain/sides.h"

#include <QHash>

using Join = Json (*)(const Sides &);

// Keys whose values make sense only together, and who wins when both sides changed one of them.
struct Group {
    QStringList keys;
    bool theirsWin = false;
};

struct Rules {
    QList<Group> groups;
    QHash<QString, Join> joins; // every other key is a list of records or texts, or one value
};

Json joinKeyByKey(const Sides &record, const Rules &rules); // both sides have it
inline Json joinFields(const Sides &record) { return joinKeyByKey(record, {}); }

// For a record that one side may have removed, or made: then null when it is gone. What the other side has changed stays.
Json joinRecord(const Sides &record, Join joinBoth);

void copyMember(const QString &key, const Json &from, JsonObject &to); // also that there is none

Json joinLines(const Sides &texts); // unless one has markup
Json joinDocumentText(const Sides &texts);
