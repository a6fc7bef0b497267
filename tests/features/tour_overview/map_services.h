#pragma once
// Has the local service also find places and roads, and paint the map.
#include "core/platform/installation.h"
#include "core/providers/api_service_provider.h"
#include "core/services/map_api.h"
#include "local_service/local_service.h"
#include "support/local_installation.h"

inline void useMapServices(Scope &scope, const local_service::LocalService &service) {
    scope.provide(installationProvider, localInstallation(service.address()));
    scope.invalidate(apiServiceProvider); // made for another installation
    scope.invalidate(apiProvider<MapApi>);
}
