// Talks to a real key store; see support/with_desktop.
#include "core/platform/secret_store.h"

#include "support/desktop_test.h"
#include "support/run_loop.h"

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

} // namespace
