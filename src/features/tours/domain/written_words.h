#pragma once
// What somebody wrote in a tour, as text that he can copy to another place.
#include "core/values/json.h"

QString wordsWritten(const JsonObject &before, const JsonObject &now); // that `before` doesn't say

struct DeletedTour { // by its owner, while this user had changes that were never sent
    QString id, name;
    QString written; // by this user since then
    bool operator==(const DeletedTour &) const = default;
};
