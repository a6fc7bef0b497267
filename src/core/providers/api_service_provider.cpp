#include "core/providers/api_service_provider.h"

#include "core/providers/refusals_provider.h"
#include "features/auth/data/auth_repository.h"
#include "features/auth/providers/account_providers.h"
#include "features/auth/providers/auth_state_notifier.h"

namespace {

ApiSession sessionIn(Scope &scope, const std::shared_ptr<AuthRepository> &repository) {
    return {.user =
                [&scope] {
                    const auto user = scope.read(signedInUserProvider);
                    return user ? std::optional(ApiSession::User{user->id, user->token}) : std::nullopt;
                },
            .actingUserId = [&scope] { return scope.read(targetUserIdProvider); },
            .refreshToken = [repository] { return repository->getRefreshToken(); },
            .saveToken = [repository](const QString &token) { return repository->saveToken(token); },
            .saveRefreshToken = [repository](const QString &token) { return repository->saveRefreshToken(token); },
            .updateToken = [&scope](const QString &token) { scope.notifier(authStateProvider).updateToken(token); },
            .expire = [&scope](const QString &reason) { return scope.notifier(authStateProvider).expire(reason); },
            .refused = [&scope] { scope.write(refusalsProvider, scope.read(refusalsProvider) + 1); }};
}

} // namespace

std::shared_ptr<ApiService> makeApiService(Ref &ref) {
    return std::make_shared<ApiService>(
        ApiService::Needs{.installation = ref.read(installationProvider),
                          .session = sessionIn(ref.scope, ref.read(authRepositoryProvider)),
                          .connectivity = ref.read(platformConnectivityProvider),
                          .clock = ref.read(clockProvider)});
}
