#pragma once
#include "core/values/date_time.h"
#include "core/values/json.h"

struct SavedPressRelease {
    qint64 id = 0; // when it was made, in milliseconds
    QString title;
    QString content;
    DateTime createdAt = DateTime::now();
    QString issuedStatus = "not_issued"; // or "issued"
    std::optional<QString> clientId;     // key of the venue whose show it is about; none when it is about the tour
    JsonObject others;

    static SavedPressRelease fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const SavedPressRelease &) const = default;
};
