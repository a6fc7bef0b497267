#include "support/scope_fixture.h"

#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"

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

void ScopeFixture::signInAndSync(const QString &email) {
    scope.read(tourListProvider);
    signIn(email);
    ASSERT_TRUE(runUntil([this] { return !scope.read(isInitialSyncingProvider) && !scope.read(isSyncingProvider); }));
}
