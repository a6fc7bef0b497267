#pragma once
#include "core/services/api_service.h"
#include "core/state/scope.h"

std::shared_ptr<ApiService> makeApiService(Ref &ref);
inline constexpr Service<ApiService> apiServiceProvider{&makeApiService};
