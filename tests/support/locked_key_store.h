#pragma once
// A key store whose user doesn't unlock it: it says what it has, and hands out nothing.
#include "core/platform/platform_error.h"
#include "support/fake_platform.h"

struct LockedKeyStore final : FakeSecretStore {
    explicit LockedKeyStore(const FakeSecretStore &unlocked) : FakeSecretStore(unlocked) {}
    bool isLocked = true;
    int questions = 0; // to its user

    Task<std::optional<QString>> read(QString key) override {
        if (secrets.contains(key)) ask();
        return FakeSecretStore::read(key);
    }
    Task<> write(QString key, QString secret) override {
        ask();
        return FakeSecretStore::write(key, secret);
    }
    Task<> remove(QString key) override {
        if (secrets.contains(key)) ask();
        return FakeSecretStore::remove(key);
    }

private:
    void ask() {
        if (!isLocked) return;
        ++questions;
        throw StayedLocked("locked");
    }
};
