#include "support/api_fixture.h"

#include "support/local_installation.h"

namespace {

Task<> done() { co_return; }
Task<QString> stored(QString text) { co_return text; }

} // namespace

ApiFixture::ApiFixture() : clock(std::make_shared<FakeClock>()), connectivity(std::make_shared<FakeConnectivity>()) {
    service.start();
    api = std::make_shared<ApiService>(ApiService::Needs{
        .installation = installation(), .session = makeSession(), .connectivity = connectivity, .clock = clock});
    signIn(local_service::ownerEmail);
}

ApiFixture::~ApiFixture() = default;

Installation ApiFixture::installation() const { return localInstallation(service.address()); }

void ApiFixture::signIn(const QString &email) {
    const qint64 id = service.state.accountNamed(email)->id;
    user = {QString::number(id), service.state.tokens.issue(id)};
    refreshToken = service.state.tokens.issueRefresh(id);
}

local_service::Request ApiFixture::lastRequest(const QString &route) const {
    const auto requests = service.requests(route);
    return requests.isEmpty() ? local_service::Request() : requests.last();
}

ApiSession ApiFixture::makeSession() {
    return {.user = [this] { return user; },
            .actingUserId = [this] { return actingUserId; },
            .refreshToken = [this]() -> Task<QString> { return stored(refreshToken); },
            .saveToken = [this](const QString &token) { return saved << token, done(); },
            .saveRefreshToken = [this](const QString &token) { return saved << token, refreshToken = token, done(); },
            .updateToken = [this](const QString &token) { user->token = token; },
            .expire = [this](const QString &reason) { return signedOutBy << reason, user.reset(), done(); }};
}
