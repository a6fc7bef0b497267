#pragma once
// What the user changed in the settings and the web service has not taken yet, with the new values: by key, and in the
// lists of artists and advance templates by the id of each element. Settings that come from elsewhere get it on top.
#include "core/values/json.h"

class SettingsChanges {
public:
    explicit SettingsChanges(JsonObject stored = {}) : values(std::move(stored)) {}
    const JsonObject &stored() const { return values; }

    void add(const QString &key, const Json &was, const Json &is); // of a list what differs, else the new value
    void add(const QStringList &place, const Json &value); // of a setting, or of the element {key, id} in its list
    void add(const SettingsChanges &others);
    JsonObject appliedTo(JsonObject settings) const;
    void settle(const SettingsChanges &taken); // what was changed once more in the meantime stays

    bool isEmpty() const { return values.isEmpty(); }
    bool contains(QStringView key) const { return values.contains(key); }
    QStringList removedFrom(QStringView list) const; // ids

private:
    JsonObject values; // of a list: the changed elements by id, null for a removed one
};
