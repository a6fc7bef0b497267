#include "local_service/handlers.h"
#include "local_service/web/web_world.h"

#include <QFile>

namespace local_service {

Reply showDocumentation(Call &) {
    QFile page(LOCAL_SERVICE_FOLDER "/documentation.html");
    return page.open(QIODevice::ReadOnly) ? Reply(page.readAll(), "text/html; charset=UTF-8") : notFound("page");
}

Reply showWebSite(Call &call) {
    return visitWebSite({.address = call.request.address(),
                         .isBrowser = call.request.header("User-Agent").startsWith("Mozilla/5.0 (W")});
}

Reply probe(Call &) { return {QByteArray(), "text/plain", 204}; }

} // namespace local_service
