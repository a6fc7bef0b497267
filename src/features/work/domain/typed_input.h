#pragma once
// What a user has changed in a form and not saved, part by part, so that it can go on in a form that is opened later:
//     {"Phone Number": {"before": "", "typed": "0113 496 0000"}}
#include "core/values/json.h"

Json typedInput(const JsonObject &opened, const JsonObject &now); // null when nothing differs

struct ResumedInput {
    JsonObject parts;             // that were typed and are not what the form shows anyway
    QStringList changedMeanwhile; // those of them that somebody has changed elsewhere since
};
ResumedInput resumedInput(const JsonObject &opened, const Json &typed);
