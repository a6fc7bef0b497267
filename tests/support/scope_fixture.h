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
    ScopeFixture();
    ~ScopeFixture() override;
    void signIn(const QString &email, const QString &password = local_service::samplePassword);
    void signInAndSync(const QString &email); // waits for his tours

    local_service::LocalService service;
    const std::shared_ptr<FakeClock> clock;
    Scope scope;
    FakePlatform machine{scope};
};
