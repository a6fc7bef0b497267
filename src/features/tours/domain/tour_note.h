#pragma once
#include "core/values/date_time.h"
#include "core/values/ids.h"
#include "core/values/json.h"

// Some notes hold a setting of the tour, such as an e-mail template; they are found by their title.
struct TourNote {
    QString id = randomUuid();
    QString title;
    QString content;
    DateTime createdAt = DateTime::now();
    JsonObject others;

    static TourNote fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const TourNote &) const = default;
};
