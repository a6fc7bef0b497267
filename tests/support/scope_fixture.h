#pragma once
// The application's state on a machine of fakes, with a local web service:
//     signIn(local_service::ownerEmail);
//     EXPECT_EQ(scope.read(signedInUserProvider)->displayName, "Mara Lindqvist");
#include "core/async/clock.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

class ScopeFixture : public testing::Test {
protected:
    ScopeFixture() {
        service.start();
        scope.provide(installationProvider, Installation{.site = QUrl(service.address())});
        scope.provide(clockProvider, std::shared_ptr<Clock>(clock));
    }
    void signIn(const QString &email, const QString &password = local_service::samplePassword) {
        AuthStateNotifier &auth = scope.notifier(authStateProvider);
        ASSERT_TRUE(runUntil([this] { return scope.read(initialAuthCheckCompleted); }));
        resultOf(auth.login(email, password));
    }

    local_service::LocalService service;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    Scope scope;
    FakePlatform machine{scope};
};
