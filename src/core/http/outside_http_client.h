#pragma once
// For pictures and files whose addresses come from a page, a mail or another user: it leads to the internet and to the
// installation's own sites, and to nothing else on this machine or its network.
#include "core/http/http_client.h"

std::shared_ptr<HttpClient> makeOutsideHttpClient(Ref &ref);
inline constexpr Service<HttpClient> outsideHttpClientProvider{&makeOutsideHttpClient};
