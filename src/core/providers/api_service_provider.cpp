#include "core/providers/api_service_provider.h"

std::shared_ptr<ApiService> makeApiService(Ref &ref) {
    return std::make_shared<ApiService>(ApiService::Needs{.installation = ref.read(installationProvider),
                                                          .session = {}, // until there is a sign-in
                                                          .connectivity = ref.read(platformConnectivityProvider),
                                                          .clock = ref.read(clockProvider)});
}
