#include "features/settings/domain/settings_changes.h"

#include <QSet>

namespace {

QString idOf(const Json &element) { return element[u"id"].text(); }

JsonObject byId(const Json::List &elements) {
    JsonObject found;
    for (const Json &element : elements) found.set(idOf(element), element);
    return found;
}

Json::List changed(const Json::List &elements, const JsonObject &changes) {
    Json::List result;
    const auto append = [&result](const Json &element) {
        if (!element.isNull()) result.append(element);
    };
    QSet<QString> placed;
    for (const Json &element : elements) {
        const Json *change = changes.find(idOf(element));
        append(change ? *change : element);
        placed.insert(idOf(element));
    }
    for (const auto &[id, element] : changes)
        if (!placed.contains(id)) append(element);
    return result;
}

} // namespace

void SettingsChanges::add(const QString &key, const Json &was, const Json &is) {
    if (!is.isList()) return values.set(key, is);
    const JsonObject before = byId(was.list()), after = byId(is.list());
    JsonObject elements = values[key].map();
    for (const auto &[id, element] : after)
        if (before[id] != element) elements.set(id, element);
    for (const auto &[id, element] : before)
        if (!after.contains(id)) elements.set(id, {});
    if (!elements.isEmpty()) values.set(key, elements);
}

void SettingsChanges::add(const QStringList &place, const Json &value) {
    if (place.size() == 1) return values.set(place[0], value);
    JsonObject elements = values[place[0]].map();
    elements.set(place[1], value);
    values.set(place[0], elements);
}

void SettingsChanges::add(const SettingsChanges &others) {
    for (const auto &[key, change] : others.values) {
        if (!change.isMap()) values.set(key, change);
        for (const auto &[id, element] : change.map()) add(QStringList{key, id}, element);
    }
}

JsonObject SettingsChanges::appliedTo(JsonObject settings) const {
    for (const auto &[key, change] : values)
        settings.set(key, change.isMap() ? changed(settings[key].list(), change.map()) : change);
    return settings;
}

void SettingsChanges::settle(const SettingsChanges &taken) {
    for (const auto &[key, sent] : taken.values) {
        const Json *now = values.find(key);
        if (!now) continue;
        JsonObject left = now->map();
        for (const auto &[id, element] : sent.map())
            if (left.contains(id) && left[id] == element) left.remove(id);
        if (*now == sent || (now->isMap() && left.isEmpty()))
            values.remove(key);
        else if (now->isMap())
            values.set(key, left);
    }
}

QStringList SettingsChanges::removedFrom(QStringView list) const {
    QStringList ids;
    for (const auto &[id, element] : values[list].map())
        if (element.isNull()) ids.append(id);
    return ids;
}
