#include "local_service/fault.h"

namespace local_service {

Fault Fault::fromJson(const Json &json) {
    const QString delivery = json[u"delivery"].toString();
    return {.status = int(json[u"status"].toInteger()),
            .body = json[u"body"],
            .noJson = json[u"noJson"].toBool(),
            .delivery = delivery == "reset"  ? Reset
                        : delivery == "half" ? Half
                                             : Whole,
            .delay = std::chrono::milliseconds(json[u"delay"].toInteger()),
            .held = json[u"held"].toBool(),
            .late = json[u"late"].toBool(),
            .takesEffect = json[u"takesEffect"].toBool(),
            .times = int(json[u"times"].toInteger(-1))};
}

} // namespace local_service
