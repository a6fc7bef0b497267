#include "features/tours/providers/tour_repository_provider.h"

#include "core/http/outside_http_client.h"
#include "core/platform/folders.h"
#include "core/providers/api_service_provider.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/account_sync.h"
#include "features/tours/providers/workspace_providers.h"

std::shared_ptr<TourRepository> makeTourRepository(Ref &ref) {
    return std::make_shared<TourRepository>(TourRepository::Needs{
        .api = ref.read(apiProvider<TourApi>),
        .http = ref.read(outsideHttpClientProvider),
        .connectivity = ref.read(platformConnectivityProvider),
        .clock = ref.read(clockProvider),
        .documents = ref.read(foldersProvider).documents,
        .signedInUserId = [&scope = ref.scope] { return scope.read(signedInUserIdProvider); },
        .actingUserId = [&scope = ref.scope] { return scope.read(targetUserIdProvider); },
        .hiddenLists = [&scope = ref.scope](auto &&id) { return scope.notifier(accountSyncProvider).hiddenLists(id); },
    });
}
