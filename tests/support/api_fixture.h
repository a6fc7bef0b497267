#pragma once
// The client of the web service, signed in at a local one as the owner of the sample tours.
#include "core/services/api_service.h"
#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

class ApiFixture : public testing::Test {
protected:
    ApiFixture();
    ~ApiFixture() override;
    Installation installation() const;
    void signIn(const QString &email);
    local_service::Request lastRequest(const QString &route) const;

    local_service::LocalService service;
    const std::shared_ptr<FakeClock> clock;
    const std::shared_ptr<FakeConnectivity> connectivity;

    std::optional<ApiSession::User> user;
    QString refreshToken, actingUserId;
    QStringList saved;       // in the secure store, in their order
    QStringList signedOutBy; // reasons
    std::shared_ptr<ApiService> api;

private:
    ApiSession makeSession();
};
