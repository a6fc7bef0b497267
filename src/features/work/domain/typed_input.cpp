#include "features/work/domain/typed_input.h"

Json typedInput(const JsonObject &opened, const JsonObject &now) {
    JsonObject typed;
    for (const auto &[name, value] : now)
        if (value != opened[name]) typed.set(name, JsonObject{{"before", opened[name]}, {"typed", value}});
    return typed.isEmpty() ? Json() : Json(typed);
}

ResumedInput resumedInput(const JsonObject &opened, const Json &typed) {
    ResumedInput resumed;
    for (const auto &[name, part] : typed.map()) {
        const Json *now = opened.find(name);
        if (!now || !part.isMap() || *now == part[u"typed"]) continue;
        resumed.parts.set(name, part[u"typed"]);
        if (*now != part[u"before"]) resumed.changedMeanwhile << name;
    }
    return resumed;
}
