#pragma once
#include "core/values/date_time.h"
#include "core/values/ids.h"
#include "core/values/json.h"

struct Reminder {
    QString id = randomUuid();
    QString text;
    std::optional<DateTime> dateTime; // when it is due
    bool isCompleted = false;
    JsonObject others;

    bool isDone(const DateTime &now) const { return isCompleted || (dateTime && dateTime->isBefore(now)); }

    static Reminder fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const Reminder &) const = default;
};
