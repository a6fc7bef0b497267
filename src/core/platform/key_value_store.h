#pragma once
// Small values under text keys. Each keeps its kind: text, flag, whole or floating-point number, list of texts; a flag
// never comes back as text. A read sees every write already started; the file follows in the background, in order.
#include "core/async/task.h"
#include "core/values/json.h"

class KeyValueStore : public QObject, public std::enable_shared_from_this<KeyValueStore> {
public:
    bool contains(const QString &key) const { return values.contains(key); }
    Json value(const QString &key) const { return values[key]; } // null when absent
    QStringList texts(const QString &key) const;                 // empty when it is no list of texts
    QStringList keys() const;

    // Ready when the value is safe on disk; fails with FileError when it can't be written. It need not be waited for.
    Task<> set(const QString &key, const Json &value);
    Task<> remove(const QString &key);
    Task<> written(); // all that was started until now; tries once more what could not be written

protected:
    explicit KeyValueStore(JsonObject values = {});
    virtual Task<> write(JsonObject values) = 0;

private:
    Task<> save();
    Task<> writeAll();

    JsonObject values;
    Answer<void> latest; // of the write that takes the latest change along
    bool changed = false, writing = false, failed = false;
};

// A damaged file is set aside under another name beside it, and the store begins empty.
std::shared_ptr<KeyValueStore> openKeyValueFile(const QString &path);
