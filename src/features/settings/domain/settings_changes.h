#pragma once
// What the user changed in the settings and the web service has not taken yet, with the new values: by key, and in lists
// of records (artists ...) by the id of each record and by its fields. An advance template is one value. Settings that
// come from elsewhere get it on top.
#include "core/values/json.h"

class SettingsChanges {
public:
    // Where something was changed: the key of a setting, then the id of a record in its list, then one of its fields.
    using Place = QStringList;

    explicit SettingsChanges(JsonObject stored = {}) : values(std::move(stored)) {}
    const JsonObject &stored() const { return values; }

    void add(const QString &key, const Json &was, const Json &is); // of a list what differs, else the new value
    void add(const Place &place, const Json &value);               // null for a record that is removed
    void add(const SettingsChanges &others);
    QList<std::pair<Place, Json>> each() const;
    // A record that was deleted elsewhere comes back as a whole.
    JsonObject appliedTo(JsonObject settings) const;

    // What is sent to who has this document: all of a record that it lacks. Such a record may arrive without an answer.
    // Others go on with it then, so from now on only what is changed in it counts.
    SettingsChanges handOver(const JsonObject &document);
    void settle(const SettingsChanges &taken); // what was changed once more in the meantime stays

    bool isEmpty() const { return values.isEmpty(); }
    bool contains(QStringView key) const { return values.contains(key); }
    QStringList removedFrom(QStringView list) const; // ids

private:
    JsonObject values; // of a list: the changed records by id, null for a removed one
};
