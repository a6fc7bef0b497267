// On a server, and over VNC, no desktop answers.
#include "core/platform/notifications.h"
#include "core/platform/opener.h"
#include "core/platform/platform_error.h"
#include "core/platform/wake_lock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(NoSessionBus, IsToldAtOnceAndTheOtherRoadIsTaken) {
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent");
    Scope scope;
    scope.provide(localBoxesProvider, std::make_shared<FakeLocalBoxes>());
    EXPECT_THROW(resultOf(scope.read(notificationsProvider)->start()), PlatformError);
    EXPECT_THROW(resultOf(scope.read(wakeLockProvider)->turnOn("planning")), PlatformError);
    EXPECT_THROW(resultOf(scope.read(wakeLockProvider)->turnOff()), PlatformError);

    QTemporaryFile promoPack;
    ASSERT_TRUE(promoPack.open());
    const auto shown = scope.read(openerProvider)->showInFolder(promoPack.fileName());
    EXPECT_TRUE(runUntil([&] { return shown.ready(); }, 10s));
}
