#include "core/platform/key_value_store.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"

#include <QDateTime>
#include <QFile>

KeyValueStore::KeyValueStore(JsonObject values) : values(std::move(values)) { latest.give(); }

QStringList KeyValueStore::texts(const QString &key) const {
    QStringList texts;
    for (const Json &each : values[key].list()) {
        if (!each.isText()) return {};
        texts.append(each.toString());
    }
    return texts;
}

QStringList KeyValueStore::keys() const {
    QStringList keys;
    for (const auto &member : values) keys.append(member.key);
    return keys;
}

Task<> KeyValueStore::set(const QString &key, const Json &value) {
    values.set(key, value);
    return save();
}

Task<> KeyValueStore::remove(const QString &key) { return values.remove(key) ? save() : written(); }

Task<> KeyValueStore::written() { return failed ? save() : latest.task(); }

Task<> KeyValueStore::save() {
    if (!std::exchange(changed, true)) latest = {};
    const Task<> saved = latest.task();
    if (!writing) (void)writeAll();
    return saved;
}

Task<> KeyValueStore::writeAll() {
    writing = true;
    while (std::exchange(changed, false)) {
        const Answer<void> answer = latest;
        try {
            co_await write(values);
            failed = false;
            answer.give();
        } catch (...) {
            failed = true;
            answer.fail(std::current_exception());
        }
    }
    writing = false;
}

namespace {

class KeyValueFile final : public KeyValueStore {
public:
    KeyValueFile(QString path, JsonObject values) : KeyValueStore(std::move(values)), path(std::move(path)) {}

private:
    Task<> write(JsonObject values) override {
        return onWorker(
            [path = path, values = std::move(values)] { writeFileAtomically(path, Json(values).toUtf8()); });
    }
    const QString path;
};

// Takes the place of a damaged file that can't be moved away: it would be lost with the first write.
class UnwritableFile final : public KeyValueStore {
public:
    explicit UnwritableFile(QString path) : path(std::move(path)) {}

private:
    Task<> write(JsonObject) override {
        const Answer<void> answer;
        answer.fail(std::make_exception_ptr(FileError(path + ": it is damaged and can't be set aside")));
        return answer.task();
    }
    const QString path;
};

} // namespace

std::shared_ptr<KeyValueStore> openKeyValueFile(const QString &path) {
    QFile file(path);
    if (!file.exists()) return std::make_shared<KeyValueFile>(path, JsonObject());
    QString why = "it holds no map";
    if (!file.open(QIODevice::ReadOnly)) {
        why = file.errorString();
    } else if (const auto content = Json::parse(QByteArrayView(file.readAll()), &why); content && content->isMap()) {
        return std::make_shared<KeyValueFile>(path, content->map());
    }
    file.close();
    const QString aside = path + ".damaged-" + QDateTime::currentDateTimeUtc().toString("yyyyMMdd-HHmmss-zzz");
    const bool moved = QFile::rename(path, aside);
    debugPrint("[Preferences] " + path + " can't be read: " + why + (moved ? "; it is kept as " + aside : QString()));
    if (!moved) return std::make_shared<UnwritableFile>(path);
    return std::make_shared<KeyValueFile>(path, JsonObject());
}
