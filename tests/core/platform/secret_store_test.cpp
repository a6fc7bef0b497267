// Talks to a real key store; see support/with_desktop.
#include "core/platform/secret_store.h"

#include "core/platform/platform_error.h"
#include "core/platform/session_bus.h"
#include "support/desktop_test.h"
#include "support/run_loop.h"

#include <QDBusObjectPath>

namespace {

class SecretStoreTest : public DesktopTest {
protected:
    Scope scope;
    const std::shared_ptr<SecretStore> store = scope.read(secretStoreProvider);
};

TEST_F(SecretStoreTest, KeepsSecretsUntilTheyAreRemoved) {
    EXPECT_TRUE(resultOf(store->isAvailable()));
    EXPECT_EQ(resultOf(store->read("authToken")), std::nullopt);
    resultOf(store->write("authToken", "töken 1"));
    resultOf(store->write("authToken", "töken 2"));
    resultOf(store->write("refreshToken", ""));
    EXPECT_EQ(resultOf(store->read("authToken")), "töken 2");
    EXPECT_EQ(resultOf(store->read("refreshToken")), "");

    resultOf(store->remove("authToken"));
    resultOf(store->remove("authToken"));
    EXPECT_EQ(resultOf(store->read("authToken")), std::nullopt);
    EXPECT_EQ(resultOf(store->read("refreshToken")), "");
}

TEST_F(SecretStoreTest, ALockedStoreSaysThatNothingWasRemoved) {
    resultOf(store->write("authToken", "token 1"));
    const BusMethod lock{"org.freedesktop.secrets", "/org/freedesktop/secrets", "org.freedesktop.Secret.Service",
                         "Lock"};
    const QList<QDBusObjectPath> all{QDBusObjectPath("/org/freedesktop/secrets/collection/login")};
    resultOf(callSessionBus(lock, {QVariant::fromValue(all)}));
    EXPECT_THROW(resultOf(store->remove("authToken")), PlatformError)
        << "else a signed-out user is back after a restart";
}

} // namespace
