#pragma once
// Has the local service also find places and roads, and paint the map.
#include "core/platform/installation.h"
#include "core/providers/api_service_provider.h"
#include "core/services/map_api.h"
#include "local_service/installation_settings.h"
#include "local_service/local_service.h"

inline void useMapServices(Scope &scope, const local_service::LocalService &service) {
    const auto settings = local_service::installationSettings(service.address());
    scope.provide(installationProvider,
                  readInstallation([&settings](const char *name) { return settings.value(name); }));
    scope.invalidate(apiServiceProvider); // made for another installation
    scope.invalidate(apiProvider<MapApi>);
}
