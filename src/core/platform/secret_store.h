#pragma once
// Tokens and passwords, kept by the key store of the user's desktop and never in a file of ours. Failures are
// PlatformErrors.
#include "core/async/task.h"
#include "core/state/scope.h"

class SecretStore {
public:
    virtual ~SecretStore() = default;
    virtual Task<bool> isAvailable() = 0;                       // whether this machine has a key store at all
    virtual Task<std::optional<QString>> read(QString key) = 0; // none when nothing is kept under the key
    virtual Task<> write(QString key, QString secret) = 0;
    virtual Task<> remove(QString key) = 0; // fine when nothing is kept under the key
};

std::shared_ptr<SecretStore> systemSecretStore(Ref &ref);
inline constexpr Service<SecretStore> secretStoreProvider{&systemSecretStore};
