#pragma once
// A key store whose user doesn't unlock it: it says what it has, and hands out nothing.
#include "core/platform/platform_error.h"
#include "support/fake_platform.h"

struct LockedKeyStore final : FakeSecretStore {
    explicit LockedKeyStore(const FakeSecretStore &unlocked) : FakeSecretStore(unlocked) {}
    Task<std::optional<QString>> read(QString key) override {
        if (secrets.contains(key)) throw StayedLocked("locked");
        return FakeSecretStore::read(key);
    }
};
