#include "core/platform/secret_store.h"

#include "core/platform/platform_error.h"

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

class Keychain final : public SecretStore {
public:
    Task<bool> isAvailable() override {
        return run<bool>(new QKeychain::ReadPasswordJob(service), "availability", [](const QKeychain::Job &job) {
            return job.error() != QKeychain::NoBackendAvailable && job.error() != QKeychain::OtherError &&
                   job.error() != QKeychain::NotImplemented;
        });
    }
    Task<std::optional<QString>> read(QString key) override {
        return run<std::optional<QString>>(new QKeychain::ReadPasswordJob(service), key,
                                           [](const QKeychain::ReadPasswordJob &job) {
                                               return found(job) ? std::optional(job.textData()) : std::nullopt;
                                           });
    }
    Task<> write(QString key, QString secret) override {
        auto *job = new QKeychain::WritePasswordJob(service);
        job->setTextData(secret);
        return run<void>(job, key, [](const QKeychain::Job &job) { found(job); });
    }
    Task<> remove(QString key) override {
        return run<void>(new QKeychain::DeletePasswordJob(service), key, [](const QKeychain::Job &job) { found(job); });
    }
};

} // namespace

std::shared_ptr<SecretStore> systemSecretStore(Ref &) { return std::make_shared<Keychain>(); }
