#include "core/platform/secret_store.h"

#include "core/platform/platform_error.h"
#include "core/platform/session_bus.h"

#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <qt6keychain/keychain.h>

namespace {

const char *const service = "Velquarin";

template<class T, class Job, class F> Task<T> run(Job *job, const QString &key, F result) {
    const Answer<T> answer;
    job->setKey(key);
    QObject::connect(job, &QKeychain::Job::finished, job, [answer, job, result = std::move(result)] {
        try {
            if constexpr (std::is_void_v<T>) {
                result(*job);
                answer.give();
            } else {
                answer.give(result(*job));
            }
        } catch (...) {
            answer.fail(std::current_exception());
        }
    });
    job->start();
    return answer.task();
}

bool found(const QKeychain::Job &job) {
    if (job.error() == QKeychain::NoError) return true;
    if (job.error() == QKeychain::EntryNotFound) return false;
    throw PlatformError("the key store: " + job.errorString());
}

Task<std::optional<QString>> readEntry(const QString &key) {
    return run<std::optional<QString>>(new QKeychain::ReadPasswordJob(service), key,
                                       [](const QKeychain::ReadPasswordJob &job) {
                                           return found(job) ? std::optional(job.textData()) : std::nullopt;
                                       });
}

Task<> deleteEntry(const QString &key) {
    return run<void>(new QKeychain::DeletePasswordJob(service), key, [](const QKeychain::Job &job) { found(job); });
}

// A locked key store deletes nothing, and the job says that all went well.
Task<bool> isLeft(QString key) {
    using Attributes = QMap<QString, QString>;
    qDBusRegisterMetaType<Attributes>();
    const BusMethod search{"org.freedesktop.secrets", "/org/freedesktop/secrets", "org.freedesktop.Secret.Service",
                           "SearchItems"};
    try {
        const auto entries =
            co_await callSessionBus(search, {QVariant::fromValue(Attributes{{"server", service}, {"user", key}})});
        co_return std::ranges::any_of(
            entries, [](const QVariant &items) { return !qdbus_cast<QList<QDBusObjectPath>>(items).isEmpty(); });
    } catch (const PlatformError &) { // a key store of another kind
        co_return false;
    }
}

class Keychain final : public SecretStore {
public:
    Task<bool> isAvailable() override {
        return run<bool>(new QKeychain::ReadPasswordJob(service), "availability", [](const QKeychain::Job &job) {
            return job.error() != QKeychain::NoBackendAvailable && job.error() != QKeychain::OtherError &&
                   job.error() != QKeychain::NotImplemented;
        });
    }
    Task<std::optional<QString>> read(QString key) override { return readEntry(key); }
    Task<> write(QString key, QString secret) override {
        auto *job = new QKeychain::WritePasswordJob(service);
        job->setTextData(secret);
        return run<void>(job, key, [](const QKeychain::Job &job) { found(job); });
    }
    Task<> remove(QString key) override {
        co_await deleteEntry(key);
        if (!co_await isLeft(key)) co_return;
        co_await readEntry(key); // the desktop asks the user to unlock it
        co_await deleteEntry(key);
        if (co_await isLeft(key)) throw PlatformError("the key store is locked");
    }
};

} // namespace

std::shared_ptr<SecretStore> systemSecretStore(Ref &) { return std::make_shared<Keychain>(); }
