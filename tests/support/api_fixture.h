#pragma once
// The client of the web service, signed in at a local one as the owner of the sample tours.
#include "core/services/api_service.h"
#include "local_service/installation_settings.h"
#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

class ApiFixture : public testing::Test {
protected:
    ApiFixture() {
        service.start();
        api = std::make_shared<ApiService>(ApiService::Needs{
            .installation = installation(), .session = makeSession(), .connectivity = connectivity, .clock = clock});
        signIn(local_service::ownerEmail);
    }
    Installation installation() const {
        const auto settings = local_service::installationSettings(service.address());
        return readInstallation([&settings](const char *name) { return settings.value(name); });
    }
    void signIn(const QString &email) {
        const qint64 id = service.state.accountNamed(email)->id;
        user = {QString::number(id), service.state.tokens.issue(id)};
        refreshToken = service.state.tokens.issueRefresh(id);
    }
    local_service::Request lastRequest(const QString &route) const {
        const auto requests = service.requests(route);
        return requests.isEmpty() ? local_service::Request() : requests.last();
    }

    local_service::LocalService service;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    const std::shared_ptr<FakeConnectivity> connectivity = std::make_shared<FakeConnectivity>();

    std::optional<ApiSession::User> user;
    QString refreshToken, actingUserId;
    QStringList saved;       // in the secure store, in their order
    QStringList signedOutBy; // reasons
    std::shared_ptr<ApiService> api;

private:
    static Task<> done() { co_return; }
    ApiSession makeSession() {
        return {
            .user = [this] { return user; },
            .actingUserId = [this] { return actingUserId; },
            .refreshToken = [this]() -> Task<QString> { return stored(refreshToken); },
            .saveToken = [this](const QString &token) { return saved << token, done(); },
            .saveRefreshToken = [this](const QString &token) { return saved << token, refreshToken = token, done(); },
            .updateToken = [this](const QString &token) { user->token = token; },
            .expire = [this](const QString &reason) { return signedOutBy << reason, user.reset(), done(); }};
    }
    static Task<QString> stored(QString text) { co_return text; }
};
