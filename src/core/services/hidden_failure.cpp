#include "core/services/hidden_failure.h"

#include "core/utils/parsers.h"

namespace {

bool isPage(const HttpAnswer &answer) {
    return answer.json.isText() && answer.json.toString().trimmed().startsWith('<');
}

} // namespace

QString hiddenFailureIn(const HttpAnswer &answer) {
    const Json &success = answer.json[u"success"];
    if (!success.isNull() && !asBool(success, true))
        return answer.json[u"message"].toString("The web service refused the request");
    return isPage(answer) ? "The web service answered with a page that is meant for a browser" : QString();
}

bool isAway(const HttpAnswer &answer) {
    return answer.status == 404 && (isPage(answer) || answer.json[u"code"] == Json("rest_no_route"));
}
