#pragma once
#include "core/services/api_service.h"
#include "core/state/scope.h"

std::shared_ptr<ApiService> makeApiService(Ref &ref);
inline constexpr Service<ApiService> apiServiceProvider{&makeApiService};

// The requests of one topic: co_await scope.read(apiProvider<GuestApi>)->getGuests();
template<class Api> std::shared_ptr<Api> makeApi(Ref &ref) {
    return std::make_shared<Api>(ref.read(apiServiceProvider));
}
template<class Api> inline constexpr Service<Api> apiProvider{&makeApi<Api>};
