#include "core/services/hidden_failure.h"

#include "core/utils/parsers.h"

QString hiddenFailureIn(const HttpAnswer &answer) {
    const Json &success = answer.json[u"success"];
    if (!success.isNull() && !asBool(success, true))
        return answer.json[u"message"].toString("The web service refused the request");
    if (answer.json.isText() && answer.json.toString().trimmed().startsWith('<'))
        return "The web service answered with a page that is meant for a browser";
    return {};
}
