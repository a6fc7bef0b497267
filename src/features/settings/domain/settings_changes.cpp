#include "features/settings/domain/settings_changes.h"

#include "features/settings/domain/app_settings.h"

namespace {

const QString idKey = "id", fieldsKey = "fields", recordKey = "record";

// A form makes sense only as a whole.
bool isOneValue(const QString &list) {
    static const QString templates = AppSettings::keyOf(&AppSettings::advanceTemplates);
    return list == templates;
}

QString idOf(const Json &record) { return record[idKey].text(); }

JsonObject byId(const Json::List &records) {
    JsonObject found;
    for (const Json &record : records) found.set(idOf(record), record);
    return found;
}

// The record as it was here last, and which of its fields count: all of them when it is new.
struct RecordChange {
    JsonObject record;
    QStringList fields;

    explicit RecordChange(const Json &stored = {}) {
        if (stored.map().contains(idKey)) { // a new one, or any that an older version kept
            record = stored.map();
            for (const auto &member : record) fields << member.key;
        } else {
            record = stored[recordKey].map();
            for (const Json &field : stored[fieldsKey].list()) fields << field.toString();
        }
    }
    Json stored() const {
        return isWhole() ? Json(record) : Json(JsonObject{{fieldsKey, fields}, {recordKey, record}});
    }
    bool isWhole() const { return fields.contains(idKey); }

    void mark(const QString &field) {
        if (!fields.contains(field)) fields << field;
    }
    Json appliedTo(const Json &known) const {
        if (isWhole() || !known.isMap()) return record.contains(idKey) ? Json(record) : known;
        JsonObject changed = known.map();
        for (const QString &field : fields) changed.set(field, record[field]);
        return changed;
    }
};

Json::List changed(const Json::List &records, const JsonObject &changes) {
    Json::List result;
    const auto append = [&](const QString &id, const Json &known) {
        const Json *change = changes.find(id);
        const Json record = !change ? known : change->isNull() ? Json() : RecordChange(*change).appliedTo(known);
        if (!record.isNull()) result << record;
    };
    for (const Json &record : records) append(idOf(record), record);
    const JsonObject placed = byId(records);
    for (const auto &[id, change] : changes)
        if (!placed.contains(id)) append(id, {});
    return result;
}

// None when nothing is left.
std::optional<Json> withoutTaken(const Json &change, const Json &taken, bool isOneValue) {
    if (change == taken) return {};
    if (change.isNull() || taken.isNull()) return change;
    RecordChange left(change);
    const RecordChange sent(taken);
    if (isOneValue && left.record != sent.record) return change;
    left.fields.removeIf(
        [&](const QString &field) { return sent.fields.contains(field) && sent.record[field] == left.record[field]; });
    return left.fields.isEmpty() ? std::nullopt : std::optional(left.stored());
}

} // namespace

void SettingsChanges::add(const QString &key, const Json &was, const Json &is) {
    if (!is.isList()) return values.set(key, is);
    const JsonObject before = byId(was.list()), after = byId(is.list());
    JsonObject records = values[key].map();
    for (const auto &[id, record] : after) {
        const Json &known = before[id];
        if (known == record) continue;
        RecordChange change(records[id]);
        change.record = record.map();
        for (const auto &[field, value] : change.record)
            if (known.isNull() || isOneValue(key) || known[field] != value) change.mark(field);
        for (const auto &member : known.map())
            if (!change.record.contains(member.key)) change.mark(member.key);
        records.set(id, change.stored());
    }
    for (const auto &[id, record] : before)
        if (!after.contains(id)) records.set(id, {});
    if (!records.isEmpty()) values.set(key, records);
}

void SettingsChanges::add(const Place &place, const Json &value) {
    if (place.size() == 1) return values.set(place[0], value);
    JsonObject records = values[place[0]].map();
    if (place.size() == 2) {
        records.set(place[1], value);
    } else {
        RecordChange change(records[place[1]]);
        change.record.set(place[2], value);
        change.mark(place[2]);
        records.set(place[1], change.stored());
    }
    values.set(place[0], records);
}

void SettingsChanges::add(const SettingsChanges &others) {
    for (const auto &[place, value] : others.each()) add(place, value);
}

QList<std::pair<SettingsChanges::Place, Json>> SettingsChanges::each() const {
    QList<std::pair<Place, Json>> all;
    for (const auto &[key, value] : values) {
        if (!value.isMap()) all.append({{key}, value});
        for (const auto &[id, stored] : value.map()) {
            const RecordChange change(stored);
            if (stored.isNull() || (isOneValue(key) && change.isWhole()))
                all.append({{key, id}, stored});
            else
                for (const QString &field : change.fields) all.append({{key, id, field}, change.record[field]});
        }
    }
    return all;
}

JsonObject SettingsChanges::appliedTo(JsonObject settings) const {
    for (const auto &[key, change] : values)
        settings.set(key, change.isMap() ? changed(settings[key].list(), change.map()) : change);
    return settings;
}

SettingsChanges SettingsChanges::handOver(const JsonObject &document) {
    const SettingsChanges waiting = *this;
    SettingsChanges sent = *this;
    for (const auto &[key, changes] : waiting.values) {
        const JsonObject known = byId(document[key].list());
        for (const auto &[id, stored] : changes.map()) {
            RecordChange change(stored);
            if (known.contains(id) || !change.record.contains(idKey)) continue;
            sent.add({key, id}, change.record);
            change.fields.clear();
            add({key, id}, change.stored());
        }
    }
    return sent;
}

void SettingsChanges::settle(const SettingsChanges &taken) {
    for (const auto &[key, sent] : taken.values) {
        const Json *now = values.find(key);
        if (!now) continue;
        JsonObject left;
        for (const auto &[id, change] : now->map()) {
            const Json *part = sent.map().find(id);
            const auto rest = part ? withoutTaken(change, *part, isOneValue(key)) : std::optional(change);
            if (rest) left.set(id, *rest);
        }
        if (*now == sent || (now->isMap() && left.isEmpty()))
            values.remove(key);
        else if (now->isMap())
            values.set(key, left);
    }
}

QStringList SettingsChanges::removedFrom(QStringView list) const {
    QStringList ids;
    for (const auto &[id, record] : values[list].map())
        if (record.isNull()) ids.append(id);
    return ids;
}
