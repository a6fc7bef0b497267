#include "core/platform/platform_error.h"
#include "core/platform/secret_store.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

TEST(NoKeyStore, IsToldAndNothingIsKeptElsewhere) {
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent");
    Scope scope;
    const auto store = scope.read(secretStoreProvider);
    EXPECT_FALSE(resultOf(store->isAvailable()));
    EXPECT_THROW(resultOf(store->write("authToken", "secret")), PlatformError);
    EXPECT_THROW(resultOf(store->read("authToken")), PlatformError);
}

} // namespace
