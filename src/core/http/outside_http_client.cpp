#include "core/http/outside_http_client.h"

#include "core/http/public_gate.h"
#include "core/platform/installation.h"

std::shared_ptr<HttpClient> makeOutsideHttpClient(Ref &ref) {
    const Installation installation = ref.read(installationProvider);
    if (const QUrl &proxy = installation.pages.proxy; !proxy.isEmpty()) return std::make_shared<HttpClient>(proxy);
    const QString images = installation.images.publicHost;
    const auto gate =
        std::make_shared<PublicGate>(QList{installation.site, installation.publicSite, installation.gigImages,
                                           QUrl(images.contains("://") ? images : "https://" + images)});
    return {new HttpClient(gate->address()), [gate](HttpClient *client) { delete client; }};
}
