#pragma once
// Texts by their keys, as a JSON map keeps them.
#include "core/values/json.h"

#include <QHash>

inline JsonObject mapOf(const QHash<QString, QString> &texts) {
    JsonObject map;
    for (const auto &[key, text] : texts.asKeyValueRange()) map.set(key, text);
    return map;
}

inline QHash<QString, QString> textsIn(const Json &map) {
    QHash<QString, QString> texts;
    for (const auto &[key, text] : map.map()) texts.insert(key, text.toString());
    return texts;
}
