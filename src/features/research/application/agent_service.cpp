#include "features/research/application/agent_service.h"

#include "core/providers/api_service_provider.h"
#include "features/research/data/web_pages.h"

std::shared_ptr<AgentService> makeAgentService(Ref &ref) {
    return std::make_shared<AgentService>(AgentService::Needs{.installation = ref.read(installationProvider),
                                                              .api = ref.read(apiServiceProvider),
                                                              .pages = ref.read(pageSourceProvider)});
}
