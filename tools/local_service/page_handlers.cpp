#include "local_service/handlers.h"

#include <QFile>

namespace local_service {

Reply showDocumentation(Call &) {
    QFile page(LOCAL_SERVICE_FOLDER "/documentation.html");
    return page.open(QIODevice::ReadOnly) ? Reply(page.readAll(), "text/html; charset=UTF-8") : notFound("page");
}

Reply probe(Call &) { return {QByteArray(), "text/plain", 204}; }

} // namespace local_service
