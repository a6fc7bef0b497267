#include "support/scope_fixture.h"

ScopeFixture::ScopeFixture() : clock(std::make_shared<FakeClock>()) {
    service.start();
    scope.provide(installationProvider,
                  Installation{.site = QUrl(service.address()), .supportMailbox = "help@velquarin.example"});
    scope.provide(clockProvider, std::shared_ptr<Clock>(clock));
}

ScopeFixture::~ScopeFixture() = default;

void ScopeFixture::signIn(const QString &email, const QString &password) {
    AuthStateNotifier &auth = scope.notifier(authStateProvider);
    ASSERT_TRUE(runUntil([this] { return scope.read(initialAuthCheckCompleted); }));
    resultOf(auth.login(email, password));
}
